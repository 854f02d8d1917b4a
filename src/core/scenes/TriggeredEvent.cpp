/*
 * Registers the component's event and the method that raises it.
 */
#include "core/scenes/TriggeredEvent.h"

#include "engine/objects/Members.h"

MEMBERS(TriggeredEvent, OnTriggered, Trigger)
