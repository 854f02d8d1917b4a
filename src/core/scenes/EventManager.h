#pragma once

#include <string_view>

#include "engine/values/Event.h"

/// Events that scenes raise and hear by their names, so that objects of several scenes can be wired
/// to one another.
class EventManager {
 public:
  static Event<>& Named(std::string_view eventName);
  static void TriggerEvent(std::string_view eventName);
};
