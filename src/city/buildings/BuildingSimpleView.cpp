#include "city/buildings/BuildingSimpleView.h"

MEMBERS(BuildingSimpleView, ShowName, ShowLevel, DemolishInProgress)
MEMBERS(BuildingSimpleViewManager)

ViewQueue* BuildingSimpleView::Manager() const { return BuildingSimpleViewManager::Instance.get(); }

void BuildingSimpleView::RefreshImmediate() {
  EntityView::RefreshImmediate();
  const Ref<EntityDefinition> kind = Item() ? Item()->Definition() : nullptr;
  const Ref<EntityUpgrade>& upgrade = CurrentUpgrade.Value();
  ShowName = kind && kind->alwaysShowLabel;
  ShowLevel = CurrentLevel > 0 && MaxLevel > 1 && !upgrade;
  DemolishInProgress = upgrade && upgrade->Level == 0;
}
