#pragma once

#include <cmath>

#include "engine/drawing/Painter.h"

/// Arithmetic on whole pixels, four channels at once: two 8-bit channels lie in 32 bits with 8 free
/// bits above each. Channels count as 0..256 where they are factors, so that full stays full.

inline uint32_t Pack(Colour8 c) {
  return c.r | c.g << 8 | c.b << 16 | static_cast<uint32_t>(c.a) << 24;
}
inline Colour8 Unpack(uint32_t c) {
  return {uint8_t(c), uint8_t(c >> 8), uint8_t(c >> 16), uint8_t(c >> 24)};
}
inline uint32_t Factor(uint32_t channel) { return channel + (channel >> 7); }

/// a where t is 0, b where it is 256.
inline uint32_t Mix(uint32_t a, uint32_t b, uint32_t t) {
  constexpr uint32_t kPair = 0x00ff00ff;
  uint32_t low = ((a & kPair) * (256 - t) + (b & kPair) * t) >> 8 & kPair;
  uint32_t high = ((a >> 8 & kPair) * (256 - t) + (b >> 8 & kPair) * t) & ~kPair;
  return low | high;
}

inline uint32_t Multiply(uint32_t a, Colour8 b) {
  if (b == Colour8{}) return a;
  return Pack({uint8_t((a & 0xff) * Factor(b.r) >> 8), uint8_t((a >> 8 & 0xff) * Factor(b.g) >> 8),
               uint8_t((a >> 16 & 0xff) * Factor(b.b) >> 8),
               uint8_t((a >> 24) * Factor(b.a) >> 8)});
}

inline uint32_t AddUpToFull(uint32_t a, uint32_t b) {
  uint32_t sum = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    sum |= std::min((a >> shift & 0xff) + (b >> shift & 0xff), 255u) << shift;
  }
  return sum;
}

inline void Blend(Colour8& canvas, uint32_t colour, Brush::Blend blend) {
  uint32_t below = Pack(canvas), alpha = Factor(colour >> 24);
  canvas =
      Unpack(blend == Brush::Blend::Additive ? AddUpToFull(below, Mix(0, colour & 0xffffff, alpha))
                                             : Mix(below, colour | 0xff000000, alpha));
}

/// Reads a picture at places in texels, from its upper left corner.
struct Sampler {
  explicit Sampler(const Picture& picture)
      : picture(picture), right(picture.Width() - 1), bottom(picture.Height() - 1) {}

  uint32_t At(float u, float v) const {
    if (picture.filter == Picture::Filter::Nearest) return Texel(Floor(u), Floor(v));
    int x = Floor((u - 0.5f) * 256 + 0.5f), y = Floor((v - 0.5f) * 256 + 0.5f);
    uint32_t s = x & 255, t = y & 255;
    x >>= 8, y >>= 8;
    if (s == 0 && t == 0) return Texel(x, y);
    return Mix(Mix(Texel(x, y), Texel(x + 1, y), s), Mix(Texel(x, y + 1), Texel(x + 1, y + 1), s),
               t);
  }

 private:
  static int Floor(float f) { return static_cast<int>(std::floor(f)); }
  uint32_t Texel(int x, int y) const {
    return Pack(picture.Row(std::clamp(y, 0, bottom))[std::clamp(x, 0, right)]);
  }

  const Picture& picture;
  int right, bottom;
};
