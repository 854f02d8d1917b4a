#pragma once

#include <string_view>

#include "engine/values/Event.h"

/// Events that scenes raise and hear by their names, so that objects of several scenes can be wired
/// to one another.
class EventManager {
 public:
  static void AddListener(std::string_view eventName, Event<>::Listener listener);
  static void RemoveListener(std::string_view eventName, const Event<>::Listener& listener);
  static void TriggerEvent(std::string_view eventName);
};
