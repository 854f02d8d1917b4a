#pragma once

#include "engine/math/Vector3.h"

/// A rotation. All zeros, which content and callers may write, turns nothing.
struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  /// Degrees, applied about z first, then x, then y.
  static Quaternion Euler(Vector3 degrees);
  static Quaternion AngleAxis(float degrees, Vector3 axis);
  Vector3 EulerAngles() const;

  constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
  constexpr bool operator==(const Quaternion&) const = default;

  /// First b, then a.
  friend constexpr Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y,
            a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x,
            a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w,
            a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
  }
  friend constexpr Vector3 operator*(Quaternion q, Vector3 v) {
    Vector3 u{q.x, q.y, q.z};
    Vector3 t = Vector3::Cross(u, v) * 2;
    return v + t * q.w + Vector3::Cross(u, t);
  }
};
