#pragma once

#include "engine/math/Vector2.h"
#include "engine/world/Listed.h"

struct Vector3;

/// The player's ears in the world. Of several, the one that was enabled last counts.
class AudioListener : public Listed<AudioListener> {
 public:
  /// How loud a sound from there is in the left and the right ear, if it reaches that far.
  static Vector2 Hear(Vector3 place, float reach);
};
