#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

class EntityView;
enum class Entities : std::int32_t;

/// Starts the tutorial that its name triggers whenever it is enabled, if the player may still see
/// that one.
class FTUETrigger : public Component {
 public:
  std::string triggerName;

  /// Triggers at once. An empty name changes nothing.
  void SetName(const std::string& name);

 protected:
  void OnEnable() override { SetName(triggerName); }
};

/// Tries again with everything new about the player: a tutorial may wait for what he has.
class FTUEPlayerUpdateTrigger : public FTUETrigger {
 protected:
  void OnEnable() override;
};

/// Triggers by its name and that of the building in a view, once the view shows it.
class FTUEEntityNameTrigger : public FTUETrigger {
 public:
  Handle<EntityView> entity;

  /// The tutorials' definitions name the building, also where the client has no name for it.
  static void Trigger(std::string_view name, Entities building);

 protected:
  void OnEnable() override;
};
