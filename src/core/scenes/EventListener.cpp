/*
 * Subscribes to a named event on being enabled; the name is read only then.
 */
#include "core/scenes/EventListener.h"

#include "core/scenes/EventManager.h"
#include "engine/objects/Members.h"

MEMBERS(EventListener, EventName, onEvent, Invoke)

void EventListener::OnEnable() {
  if (!EventName.empty()) Listen(EventManager::Named(EventName), &EventListener::Invoke);
}
