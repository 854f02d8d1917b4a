/*
 * Three floats handled by value, with the same set of operations as Vector2 plus a cross product.
 * A Vector2 converts implicitly, so both kinds can be mixed in one expression, and the result is
 * then a Vector3. The way back has to be asked for with XY, because it loses z.
 */
#pragma once

#include <cmath>

#include "engine/math/Vector2.h"

/// x right, y up, z forward.
struct Vector3 {
  float x = 0, y = 0, z = 0;

  constexpr Vector3() = default;
  constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  // Deliberately not explicit: Vector2{1, 2} + Vector3{0, 0, 5} compiles and gives {1, 2, 5}.
  constexpr Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

  friend constexpr Vector3 operator+(Vector3 a, Vector3 b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
  }
  friend constexpr Vector3 operator-(Vector3 a, Vector3 b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
  }
  friend constexpr Vector3 operator-(Vector3 a) { return {-a.x, -a.y, -a.z}; }
  /// Component by component.
  friend constexpr Vector3 operator*(Vector3 a, Vector3 b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
  }
  friend constexpr Vector3 operator*(Vector3 a, float f) { return {a.x * f, a.y * f, a.z * f}; }
  friend constexpr Vector3 operator*(float f, Vector3 a) { return a * f; }
  friend constexpr Vector3 operator/(Vector3 a, float f) { return {a.x / f, a.y / f, a.z / f}; }
  constexpr Vector3& operator+=(Vector3 b) { return *this = *this + b; }
  constexpr Vector3& operator-=(Vector3 b) { return *this = *this - b; }
  constexpr Vector3& operator*=(float f) { return *this = *this * f; }
  constexpr bool operator==(const Vector3&) const = default;

  constexpr Vector2 XY() const { return {x, y}; }
  constexpr float LengthSquared() const { return x * x + y * y + z * z; }
  float Length() const { return std::sqrt(LengthSquared()); }
  /// Length 1, or zero where there is no direction.
  Vector3 Normalised() const {
    // The threshold also catches a length that is not a number, which compares false and gives
    // zero.
    float length = Length();
    return length > 1e-5f ? *this / length : Vector3{};
  }
  static constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
  // The order matters, as swapping a and b negates the result. x cross y is z: {1, 0, 0} and {0,
  // 1, 0} give {0, 0, 1}.
  static constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
  }
  // t is not clamped, so values outside 0 to 1 extrapolate.
  static constexpr Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
};
