#pragma once

#include "model/entities/Entity.h"
#include "net/NetworkItemView.h"
#include "ui/lists/ItemView.h"

/// What a building shows of its own business, over its BuildingSimpleView. BuildingSigns gives it
/// the building; it looks again every second, since much there is a matter of time.
class AdditionalBuildingInfoView : public NetworkItemView<ItemView<Ref<Entity>>> {
 protected:
  void OnEnable() override;
};

/// On a building's template: which view of that kind belongs to it.
class AdditionalCityBuildingInfo : public Component {
 public:
  Handle<SceneObject> AdditionalCityBuildingInfoPrefab;  // has an AdditionalBuildingInfoView
};
