#pragma once

#include <cstdint>

#include "engine/math/Colour.h"

/// A colour as pictures and vertices hold it: four channels of 8 bits.
struct Colour8 {
  uint8_t r = 255, g = 255, b = 255, a = 255;

  constexpr Colour8() = default;
  constexpr Colour8(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
  /// Cuts each channel to 0..1 and drops what is left below a step of 1/255.
  constexpr Colour8(Colour c)
      : r(Channel(c.r)), g(Channel(c.g)), b(Channel(c.b)), a(Channel(c.a)) {}

  explicit constexpr operator Colour() const {
    return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f};
  }
  constexpr bool operator==(const Colour8&) const = default;

 private:
  static constexpr uint8_t Channel(float f) {
    return f >= 1 ? 255 : f > 0 ? static_cast<uint8_t>(f * 255) : 0;
  }
};
