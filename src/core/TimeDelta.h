#pragma once

#include <algorithm>

#include "engine/platform/Clock.h"

/// For what must not follow the game's time scale, nor jump when the device was busy for a while.
namespace TimeDelta {

inline constexpr float kMaximumTimeStep = 0.1f;

/// The real seconds between the last two frames.
inline float Independent() { return std::min(Clock::RealDeltaTime(), kMaximumTimeStep); }

}  // namespace TimeDelta
