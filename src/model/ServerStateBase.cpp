/*
 * Makes the names of the StateStatus values available through the engine's enum information.
 */
#include "model/ServerStateBase.h"

#include "engine/values/EnumInfo.h"

ENUM_MEMBERS(StateStatus, None, Idle, Requesting)
