#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

/// Whenever it is enabled, starts the tutorial that its name triggers, if the player may still see
/// that one.
class FTUETrigger : public Component {
 public:
  /// Something that may trigger a tutorial: the name is in the tutorial's definition.
  static Global<Event<const std::string&>> FTUETriggerEvent;

  std::string triggerName;

  /// Triggers at once. An empty name changes nothing.
  void SetName(const std::string& name);

 protected:
  void OnEnable() override { SetName(triggerName); }
};
