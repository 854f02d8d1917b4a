/*
 * Multiplies and blends colours channel by channel, opacity included; the default is opaque white.
 */
#pragma once

/// Red, green, blue and opacity, each 0 to 1.
struct Colour {
  float r = 1, g = 1, b = 1, a = 1;

  constexpr bool operator==(const Colour&) const = default;
  friend constexpr Colour operator*(Colour c, Colour d) {
    return {c.r * d.r, c.g * d.g, c.b * d.b, c.a * d.a};
  }
  // `t` is not clamped: beyond 0 to 1 it overshoots.
  static constexpr Colour Lerp(Colour c, Colour d, float t) {
    return {c.r + (d.r - c.r) * t, c.g + (d.g - c.g) * t, c.b + (d.b - c.b) * t,
            c.a + (d.a - c.a) * t};
  }
};
