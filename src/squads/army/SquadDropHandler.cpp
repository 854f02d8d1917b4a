/*
 * Turns a slot type still at its zero value into the commander's.
 */
#include "squads/army/SquadDropHandler.h"

#include "engine/objects/Members.h"
#include "enums/SquadGridTypes.h"

MEMBERS(SquadDropHandler, GridType)

void SquadDropHandler::OnCreate() {
  if (GridType == SquadGridTypes()) GridType = SquadGridTypes::Commander;
}
