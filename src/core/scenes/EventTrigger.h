#pragma once

#include "core/scenes/EventManager.h"
#include "engine/objects/Component.h"

/// Raises the event of a name when a scene calls it.
class EventTrigger : public Component {
 public:
  std::string EventName;

  void Invoke() { EventManager::TriggerEvent(EventName); }
};

/// Raises one of two, for what is on or off. An empty name stands for none.
class EventBoolTrigger : public Component {
 public:
  std::string EventTrueName, EventFalseName;

  void Invoke(bool value) { EventManager::TriggerEvent(value ? EventTrueName : EventFalseName); }
};
