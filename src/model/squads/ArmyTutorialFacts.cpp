/*
 * Gives the two static members declared in the header their definition.
 */
#include "model/squads/ArmyTutorialFacts.h"

Global<bool> ArmyTutorialFacts::ShowsSquads;
Global<Event<const std::string&>> ArmyTutorialFacts::Happened;
