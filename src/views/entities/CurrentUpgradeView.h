#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/SceneEvent.h"
#include "engine/values/Ref.h"

class EntityUpgrade;
enum class EntityCategories : std::int32_t;

/// What is being upgraded of one category of entities, for scenes: what holds the queue up, or else
/// the first beside it.
class CurrentUpgradeView : public Component {
 public:
  EntityCategories category{};  // the scene sets it
  Bindable<Ref<EntityUpgrade>> CurrentUpgrade;
  SceneEvent<> onQueueEmpty;  // told again whenever entities change

  void Refresh();

 protected:
  void OnEnable() override;
};
