#include "city/buildings/CityBuildingInfoDialog.h"

#include "definitions/EntityDefinitions.h"
#include "engine/objects/Members.h"
#include "views/FTUEDialogDataView.h"

MEMBERS(CityBuildingInfoDialog, Effects, DialogData)

void CityBuildingInfoDialog::Refresh() {
  const Ref<Entity> building = Building;
  if (!building) return;
  const Ref<EntityUpgradeDefinition> level =
      building->IsFake ? building->NextLevelDefinition() : building->CurrentLevelDefinition();
  Effects = level ? level->AccumulatedEffects() : std::vector<EffectDefinition>();
  DialogData = FTUEDialogDataView::PagesOf(building->Definition()->fTUEDialogData);
}
