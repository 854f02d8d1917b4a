#pragma once

#include "model/entities/Entity.h"
#include "net/NetworkItemView.h"
#include "ui/lists/ItemView.h"

/// What a building shows of its own business, beside its BuildingSimpleView. The slot gives it the
/// building and passes on whether the sign shall have a name and a ground. It looks again every
/// second, since much there is a matter of time.
class AdditionalBuildingInfoView : public NetworkItemView<ItemView<Ref<Entity>>> {
 public:
  Bindable<bool> ShowName, ShowBackground;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnEntitiesUpdated(const std::vector<Ref<Entity>>& entities);
  Task RefreshEverySecond();

  TaskHandle refreshing_;
};

/// On a building's template: which view of that kind belongs to it.
class AdditionalCityBuildingInfo : public Component {
 public:
  Handle<SceneObject> AdditionalCityBuildingInfoPrefab;  // has an AdditionalBuildingInfoView
  bool SetAsSiblingNotChild = false;  ///< it stands beside the building's sign, not in it
};
