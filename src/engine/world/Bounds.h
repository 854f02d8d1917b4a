#pragma once

#include <algorithm>

#include "engine/math/Vector3.h"

/// An upright box around things in the world.
struct Bounds {
  Vector3 min, max;

  constexpr Vector3 Centre() const { return (min + max) / 2; }
  constexpr Vector3 Size() const { return max - min; }

  /// Of all the points; empty at the origin without any.
  template <class Points>
  static constexpr Bounds Around(const Points& points) {
    if (points.empty()) return {};
    Bounds b{points[0], points[0]};
    for (Vector3 p : points) {
      b.min = {std::min(b.min.x, p.x), std::min(b.min.y, p.y), std::min(b.min.z, p.z)};
      b.max = {std::max(b.max.x, p.x), std::max(b.max.y, p.y), std::max(b.max.z, p.z)};
    }
    return b;
  }
};
