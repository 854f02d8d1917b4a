#pragma once

#include "engine/math/Vector2.h"

/// x and y are the lower left corner; y grows upwards.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  static constexpr Rect Between(Vector2 min, Vector2 max) {
    return {min.x, min.y, max.x - min.x, max.y - min.y};
  }
  constexpr Vector2 Min() const { return {x, y}; }
  constexpr Vector2 Max() const { return {x + width, y + height}; }
  constexpr Vector2 Size() const { return {width, height}; }
  constexpr Vector2 Centre() const { return {x + width / 2, y + height / 2}; }
  constexpr bool Contains(Vector2 p) const {
    return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height;
  }
  /// Also where they only touch, and where a coordinate is no number.
  constexpr bool Meets(Rect other) const {
    return !(Max().x < other.x || x > other.Max().x || Max().y < other.y || y > other.Max().y);
  }
  constexpr bool operator==(const Rect&) const = default;
};
