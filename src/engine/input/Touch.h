#pragma once

#include "engine/math/Vector2.h"

/// A finger on the screen, or the mouse while its left button is down. Listed from the frame in
/// which it goes down to the one in which it is lifted; however short the touch, those are two.
struct Touch {
  enum class Phase { Began, Moved, Stationary, Ended, Cancelled };

  int finger = 0;  ///< the lowest number that no other finger has
  Phase phase{};
  Vector2 position;  ///< pixels from the screen's lower left
  Vector2 movement;  ///< since the last frame

  bool Over() const { return phase == Phase::Ended || phase == Phase::Cancelled; }
};
