#pragma once

#include <optional>

#include "core/ConnectionErrors.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

/// What the session tells the rooms below it.
struct SessionEvents {
  /// The player is in the game: all that the server tells after the login is there.
  static Global<Event<>> _onGameEntered;
  /// The session is over, and what it knew belongs to no one: every state forgets it.
  static Global<Event<>> _onShutdown;
  /// Why the player could not be logged in, while the next attempt is waited for.
  static Global<std::optional<ConnectionErrors>> LoginProblem;
  /// The game goes on after it was in the background.
  static Global<Event<>> _onApplicationResume;
};
