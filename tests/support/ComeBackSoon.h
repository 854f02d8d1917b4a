#pragma once

#include "world/LocalWorld.h"

/// Who comes back soon goes on where he was: logins tell him nothing anew. What would have told him
/// stays alive, since the world goes on with it.
inline void ComeBackSoon(LocalWorld& world) {
  for (auto& tell : world.initialState) tell = [kept = tell](auto&) {};
}
