#pragma once

#include <string>

#include "engine/values/Event.h"
#include "engine/values/Global.h"

/// What the army page and the tutorial about it know of each other. The tutorial's room fills it
/// in.
struct ArmyTutorialFacts {
  /// The tutorial shows squads of its own: the page leaves them alone.
  static Global<bool> ShowsSquads;
  /// What a tutorial can wait for: "SquadsLoaded" when the page shows squads, and
  /// "SQUAD_OVERCOST_HEADER" when the player has read that a squad costs too much.
  static Global<Event<const std::string&>> Happened;
};
