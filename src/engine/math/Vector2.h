/*
 * A pair of floats handled by value, whose compound assignments reuse the binary operators and
 * whose functions are all constexpr except Length and Normalised, which need std::sqrt.
 */
#pragma once

#include <cmath>

struct Vector2 {
  float x = 0, y = 0;

  friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr Vector2 operator-(Vector2 a) { return {-a.x, -a.y}; }
  // Component by component; the scalar product is Dot.
  friend constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
  friend constexpr Vector2 operator*(Vector2 a, float f) { return {a.x * f, a.y * f}; }
  friend constexpr Vector2 operator*(float f, Vector2 a) { return a * f; }
  friend constexpr Vector2 operator/(Vector2 a, float f) { return {a.x / f, a.y / f}; }
  constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
  constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
  constexpr Vector2& operator*=(float f) { return *this = *this * f; }
  constexpr bool operator==(const Vector2&) const = default;

  constexpr float LengthSquared() const { return x * x + y * y; }
  float Length() const { return std::sqrt(LengthSquared()); }
  /// Length 1, or zero where there is no direction.
  Vector2 Normalised() const {
    // {3, 4} has length 5 and gives {0.6, 0.8}. Lengths up to 1e-5 give zero instead of a division
    // by almost nothing, and so does a length that is not a number, since it fails the comparison.
    float length = Length();
    return length > 1e-5f ? *this / length : Vector2{};
  }
  static constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
  // t is not clamped: between {0, 0} and {10, 0}, 1.5 gives {15, 0}.
  static constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
};
