#include "core/scenes/EventListener.h"

#include "core/scenes/EventManager.h"
#include "engine/objects/Members.h"

MEMBERS(EventListener, EventName, onEvent, Invoke)

void EventListener::OnEnable() {
  EventManager::AddListener(EventName, {this, &EventListener::Invoke});
}

void EventListener::OnDisable() {
  EventManager::RemoveListener(EventName, {this, &EventListener::Invoke});
}
