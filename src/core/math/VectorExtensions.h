#pragma once

#include "engine/math/Vector3.h"

namespace VectorExtensions {

/// Equal but for the last digits.
bool Approximately(Vector2 a, Vector2 b);

/// With 0 for what is not a number.
Vector3 Validate(Vector3 vector);

/// The server's positions on the map have an x and a y, whole ones or not.
template <class Position>
Vector2 ToVector(const Position& position) {
  return {float(position.x), float(position.y)};
}

}  // namespace VectorExtensions
