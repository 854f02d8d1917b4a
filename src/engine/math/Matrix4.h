#pragma once

#include "engine/math/Quaternion.h"

/// An affine placement: three axes and an origin. It takes points from a local space to its
/// parent's.
struct Matrix4 {
  Vector3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1}, origin;

  static constexpr Matrix4 Placement(Vector3 position, Quaternion rotation, Vector3 scale) {
    return {rotation * Vector3{scale.x, 0, 0}, rotation * Vector3{0, scale.y, 0},
            rotation * Vector3{0, 0, scale.z}, position};
  }

  constexpr Vector3 Direction(Vector3 v) const { return right * v.x + up * v.y + forward * v.z; }
  constexpr Vector3 Point(Vector3 v) const { return Direction(v) + origin; }
  friend constexpr Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
    return {a.Direction(b.right), a.Direction(b.up), a.Direction(b.forward), a.Point(b.origin)};
  }
  /// The way back. A flattened axis (scale 0) comes back as 0, not as infinity.
  constexpr Matrix4 Inverse() const {
    Vector3 x = Vector3::Cross(up, forward), y = Vector3::Cross(forward, right),
            z = Vector3::Cross(right, up);
    float volume = Vector3::Dot(right, x);
    float f = volume == 0 ? 0 : 1 / volume;
    Matrix4 m{
        {x.x * f, y.x * f, z.x * f}, {x.y * f, y.y * f, z.y * f}, {x.z * f, y.z * f, z.z * f}, {}};
    m.origin = -m.Direction(origin);
    return m;
  }
};
