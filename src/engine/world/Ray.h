#pragma once

#include "engine/math/Vector3.h"

struct Ray {
  Vector3 origin, direction;  ///< the direction has length 1

  constexpr Vector3 At(float distance) const { return origin + direction * distance; }
};
