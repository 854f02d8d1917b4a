#pragma once

#include <bit>

#include "engine/drawing/Painter.h"
#include "engine/language/Numbers.h"

/// The four channels of a pixel, worked on at once.
using Channels = uint16_t __attribute__((vector_size(8)));

inline Channels Widen(Colour8 colour) {
  using Bytes = uint8_t __attribute__((vector_size(4)));
  return __builtin_convertvector(std::bit_cast<Bytes>(colour), Channels);
}
inline Colour8 Narrow(Channels c) {
  return {uint8_t(c[0]), uint8_t(c[1]), uint8_t(c[2]), uint8_t(c[3])};
}
inline Channels Even(unsigned value) {
  auto one = static_cast<uint16_t>(value);
  return Channels{one, one, one, one};
}

/// Products of two channels back to channels, rounded.
inline Channels Scale(Channels products) {
  products += 128;
  return (products + (products >> 8)) >> 8;
}

/// On an opaque canvas, which stays opaque.
inline void Blend(Colour8& canvas, Channels colour, Brush::Blend blend) {
  Channels alpha = Even(colour[3]), below = Widen(canvas);
  colour[3] = 255;
  if (blend == Brush::Blend::Additive) {
    Channels sum = below + Scale(colour * alpha);
    canvas = Narrow(sum > 255 ? Even(255) : sum);
  } else {
    canvas = Narrow(Scale(below * (255 - alpha) + colour * alpha));
  }
}

/// Reads a picture at places counted in texels from its upper left corner.
class Sampler {
 public:
  /// 24 bits behind the point, which turn even steps into additions.
  using Place = int64_t;
  static Place At(double texels) { return FloorToInt<Place>(texels * (1 << 24) + 0.5); }

  explicit Sampler(const Picture& picture)
      : pixels_(picture.Row(0)),
        width_(picture.Width()),
        right_(picture.Width() - 1),
        bottom_(picture.Height() - 1),
        smooth_(picture.filter == Picture::Filter::Smooth) {}

  Channels Read(Place u, Place v) const {
    if (!smooth_) return Texel(Row(v >> 24), u >> 24);
    // Half a texel back, to the middle of the first of two, and rounded to 1/256.
    u += (1 << 15) - (1 << 23), v += (1 << 15) - (1 << 23);
    Place x = u >> 24, y = v >> 24;
    unsigned s = u >> 16 & 255, t = v >> 16 & 255;
    const Colour8* row = Row(y);
    Channels upper = s ? Mix(Texel(row, x), Texel(row, x + 1), s) : Texel(row, x);
    if (t == 0) return upper;
    row = Row(y + 1);
    return Mix(upper, s ? Mix(Texel(row, x), Texel(row, x + 1), s) : Texel(row, x), t);
  }

 private:
  /// a where t is 0, nearly b where it is 255.
  static Channels Mix(Channels a, Channels b, unsigned t) {
    return (a * Even(256 - t) + b * Even(t) + 128) >> 8;
  }
  const Colour8* Row(Place y) const { return pixels_ + std::clamp<Place>(y, 0, bottom_) * width_; }
  Channels Texel(const Colour8* row, Place x) const {
    return Widen(row[std::clamp<Place>(x, 0, right_)]);
  }

  const Colour8* pixels_;
  int width_, right_, bottom_;
  bool smooth_;
};
