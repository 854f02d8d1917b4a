#include "city/activities/BuildingPage.h"
#include "definitions/EffectDefinitions.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "engine/objects/Members.h"
#include "views/FTUEDialogDataView.h"

namespace {

/// The details of one building, standing or planned, for the BuildingView of the page.
class CityBuildingInfoDialog : public BuildingPage {
 public:
  /// Of all its levels; of a planned one those of the first.
  Bindable<std::vector<EffectDefinition>> Effects;
  Bindable<std::vector<Ref<DialogDataDefinition>>> DialogData;  // explains such buildings

 protected:
  void Refresh() override;
};

}  // namespace

MEMBERS(CityBuildingInfoDialog, Effects, DialogData)

void CityBuildingInfoDialog::Refresh() {
  const Ref<Entity> building = Building;
  if (!building) return;
  const Ref<EntityUpgradeDefinition> level =
      building->IsFake ? building->NextLevelDefinition() : building->CurrentLevelDefinition();
  Effects = level ? level->AccumulatedEffects() : std::vector<EffectDefinition>();
  DialogData = FTUEDialogDataView::PagesOf(building->Definition()->fTUEDialogData);
}
