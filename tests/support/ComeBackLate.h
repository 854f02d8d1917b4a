#pragma once

#include "net/GameServer4X.h"
#include "net/SessionEvents.h"

/// Whoever comes back late begins anew: each login finds nothing of what the client knew, and tells
/// him everything, as after a line that has broken twice.
inline void ComeBackLate() {
  GameServer4X::Connection()->_onSocketOpen += {kNoOwner, [] { SessionEvents::_onShutdown(); }};
}
