#include "views/entities/EntityView.h"

namespace {

/// The sign above a building of the city: its level, and what goes on there. Its name is in the
/// menu that opens around it, but for those that always show it.
class BuildingSimpleView : public EntityView {
 public:
  Bindable<bool> ShowName, ShowLevel;
  Bindable<bool> DemolishInProgress;

  void RefreshImmediate() override;

 protected:
  ViewQueue* Manager() const override;
};

class BuildingSimpleViewManager
    : public ViewManager<BuildingSimpleViewManager, ViewQueue::Group::Buildings> {};

}  // namespace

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
