#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/SceneEvent.h"

/// Hears the events of one name while it is enabled, and passes them on to what the scene has
/// wired.
class EventListener : public Component {
 public:
  std::string EventName;
  SceneEvent<> onEvent;

  void Invoke() { onEvent(); }

 protected:
  void OnEnable() override;
};
