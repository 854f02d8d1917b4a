#include "city/buildings/BuildingSimpleView.h"

#include "enums/EntityPlacementTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "model/entities/EntityPageParameters.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(BuildingSimpleView, Locked, Obstruction, Attackable, DemolishInProgress, ShowName,
        ShowBackground, OnSelect, OnDeselect, ShowUpgradeBreakdown)
MEMBERS(BuildingSimpleViewManager)

ViewQueue* BuildingSimpleView::Manager() const { return BuildingSimpleViewManager::Instance.get(); }

void BuildingSimpleView::RefreshImmediate() {
  EntityView::RefreshImmediate();
  const Ref<Entity>& building = Item();
  const Ref<EntityDefinition> kind = building ? building->Definition() : nullptr;
  Locked = kind && building->IsLocked();
  Obstruction = kind && kind->placement == EntityPlacementTypes::Obstruction;
  Attackable = kind && kind->placement == EntityPlacementTypes::Attackable;
  const Ref<EntityUpgrade>& upgrade = CurrentUpgrade.Value();
  DemolishInProgress = upgrade && upgrade->Level == 0;
}

void BuildingSimpleView::OnSelect() {
  const Ref<EntityDefinition> kind = Item() ? Item()->Definition() : nullptr;
  const bool alwaysStands = kind && kind->placement == EntityPlacementTypes::PreExisting;
  ShowName = alwaysStands || CurrentLevel > 0;
}

void BuildingSimpleView::OnDeselect() {
  const Ref<EntityDefinition> kind = Item() ? Item()->Definition() : nullptr;
  ShowName = kind && kind->alwaysShowLabel;
}

void BuildingSimpleView::ShowUpgradeBreakdown() {
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_building_upgrade_breakdown, EntityBreakdownParameters{Item()}});
}
