#include "core/scenes/EventManager.h"

#include "engine/language/Dictionary.h"
#include "engine/values/Global.h"

namespace {
Global<Dictionary<std::string, Event<>>> events;
}

void EventManager::AddListener(std::string_view eventName, Event<>::Listener listener) {
  if (!eventName.empty()) events[eventName] += std::move(listener);
}

void EventManager::RemoveListener(std::string_view eventName, const Event<>::Listener& listener) {
  if (Event<>* event = events.Find(eventName)) *event -= listener;
}

void EventManager::TriggerEvent(std::string_view eventName) {
  if (const Event<>* event = events.Find(eventName)) (*event)();
}
