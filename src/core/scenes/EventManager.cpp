/*
 * Keeps one table of events by name, shared by all callers.
 */
#include "core/scenes/EventManager.h"

#include "engine/language/Dictionary.h"
#include "engine/values/Global.h"

namespace {
Global<Dictionary<std::string, Event<>>> events;
}

Event<>& EventManager::Named(std::string_view eventName) { return events[eventName]; }

// Looks the name up without adding it; a name not in the table raises nothing.
void EventManager::TriggerEvent(std::string_view eventName) {
  if (const Event<>* event = events.Find(eventName)) (*event)();
}
