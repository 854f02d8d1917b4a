#include "city/buildings/CityBuildingInfoDialog.h"

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/LabelTypes.h"

MEMBERS(CityBuildingInfoDialog, Effects, HasFTUEDialogData, DialogData)

namespace {

/// What is told of such buildings, page after page.
std::string ToldOf(const EntityDefinition& kind) {
  std::string text;
  const auto told = GameDefinitions::FTUEDialogDataDefinitions[kind.fTUEDialogData];
  if (!told) return text;
  for (const DialogDataDefinition& page : told->Data) {
    if (!text.empty()) text += "\n";
    text += definitions::GetString(page.Labels, LabelTypes::Name);
  }
  return text;
}

}  // namespace

void CityBuildingInfoDialog::Refresh() {
  const Ref<Entity> building = Building;
  if (!building) return;
  const Ref<EntityUpgradeDefinition> level = building->CurrentLevelDefinition();
  Effects = level ? level->AccumulatedEffects() : std::vector<EffectDefinition>();
  DialogData = ToldOf(*building->Definition());
  HasFTUEDialogData = !DialogData->empty();
}
