/*
 * Registers the members of two components that raise events by name.
 */
#include "core/scenes/EventTrigger.h"

#include "engine/objects/Members.h"

MEMBERS(EventTrigger, EventName, Invoke)
MEMBERS(EventBoolTrigger, EventTrueName, EventFalseName, Invoke)
