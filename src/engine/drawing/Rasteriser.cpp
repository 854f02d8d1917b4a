/*
 * Fills triangles in one band of rows, without any state between calls. FillTriangle turns the
 * corners into whole numbers, cuts each row's span at the three edges and gives what is left to
 * FillRow, which mixes texture, tint and canvas. Edges are tested exactly, in integers, so
 * neighbours neither overlap nor leave gaps; colours and texture places come from planes in
 * floating point.
 */
#include "engine/drawing/Rasteriser.h"

#include <array>
#include <cmath>

#include "engine/drawing/PixelMath.h"

namespace {

/// Positions in 1/256 of a pixel.
struct Corner {
  int64_t x = 0, y = 0;
};
// Below this, positions times 256 stay under 2^30, their differences under 2^31 and the difference
// of two products under 2^63, so that Area() fits into 64 bits.
constexpr float kFarthest = 1 << 22;

/// The pixels of one row whose centres lie within.
struct Span {
  int64_t first, end;

  /// Keeps what lies to the right of the way from a to b, as seen with y downwards. A centre right
  /// on an upper or left edge lies within, so that it belongs to one of two neighbours only.
  void CutAt(Corner a, Corner b, int64_t centreY) {
    bool within = b.y < a.y || (b.y == a.y && b.x > a.x);
    // Pixel x lies within where side - step * x >= 0; the 1 shuts out centres right on a right or
    // lower edge. An edge down from (2.5, 0) to (2.5, 4) gives 524287 and a step of 262144 in row
    // 0, so end is 2. The same edge upwards gives -524288, so first is 2: pixel 2 belongs to the
    // right neighbour.
    int64_t side = (b.x - a.x) * (centreY - a.y) - (b.y - a.y) * (128 - a.x) - (within ? 0 : 1);
    int64_t step = (b.y - a.y) * 256;
    if (step > 0) end = std::min(end, FloorDivide(side, step) + 1);
    if (step < 0) first = std::max(first, -FloorDivide(side, -step));
    if (step == 0 && side < 0) end = first;
  }
  // Division in C++ rounds towards zero, which would be one too many left of pixel 0: -1 / 256 has
  // to give -1. b must be positive.
  static int64_t FloorDivide(int64_t a, int64_t b) { return a / b - (a % b < 0); }
};

/// A value that changes evenly over the triangle.
struct Plane {
  double start = 0, perX = 0, perY = 0;
  double At(double x, double y) const { return start + perX * x + perY * y; }
};

struct Shape {
  std::array<const Vertex*, 3> vertices;
  std::array<Corner, 3> corners;

  /// False where there is nothing to fill.
  bool Prepare() {
    for (int i = 0; i < 3; ++i) {
      Vector2 p = vertices[i]->position;
      // Written as a negation so that NaN is refused too.
      if (!(std::abs(p.x) < kFarthest && std::abs(p.y) < kFarthest)) return false;
      corners[i] = {RoundToInt<int64_t>(p.x * 256), RoundToInt<int64_t>(p.y * 256)};
    }
    int64_t area = Area();
    // CutAt wants the inside to the right of each edge. Triangles that go round the other way are
    // turned, the vertices along with the corners, so that colours and texture stay with their
    // places.
    if (area < 0) {
      std::swap(vertices[1], vertices[2]);
      std::swap(corners[1], corners[2]);
    }
    return area != 0;
  }
  int64_t Area() const {
    auto [a, b, c] = corners;
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
  }
  /// Spreads one value per corner over the pixels.
  Plane Spread(float f0, float f1, float f2) const {
    auto [a, b, c] = corners;
    // Corners count in 1/256, so one division by 256 leaves slopes per pixel. With corners (0, 0),
    // (4, 0), (0, 4) and values 0, 8, 0, perX is 8 * 1024 / 4096 = 2. The area must not be 0,
    // which Prepare() sees to.
    double area = Area() / 256.0, f = f1 - f0, g = f2 - f0;
    Plane plane{0, (f * (c.y - a.y) - g * (b.y - a.y)) / area,
                (g * (b.x - a.x) - f * (c.x - a.x)) / area};
    plane.start = f0 - plane.perX * a.x / 256 - plane.perY * a.y / 256;
    return plane;
  }
};

/// The colours between the corners' colours.
struct Tint {
  bool even;
  Colour8 colour;
  std::array<Plane, 4> planes;

  explicit Tint(const Shape& s) : colour(s.vertices[0]->colour) {
    Colour8 a = colour, b = s.vertices[1]->colour, c = s.vertices[2]->colour;
    even = a == b && a == c;
    if (even) return;
    planes = {s.Spread(a.r, b.r, c.r), s.Spread(a.g, b.g, c.g), s.Spread(a.b, b.b, c.b),
              s.Spread(a.a, b.a, c.a)};
  }
  Colour8 At(double x, double y) const {
    if (even) return colour;
    auto channel = [&](const Plane& plane) {
      // Rounding can carry a value slightly past the corners' own, and converting one outside 0 to
      // 255 would be undefined.
      return static_cast<uint8_t>(std::clamp(plane.At(x, y) + 0.5, 0.0, 255.0));
    };
    return {channel(planes[0]), channel(planes[1]), channel(planes[2]), channel(planes[3])};
  }
};

struct Texture {
  Sampler sampler;
  Plane u, v;

  Texture(const Shape& s, const Picture& picture) : sampler(picture) {
    auto [a, b, c] = s.vertices;
    float width = static_cast<float>(picture.Width()),
          height = static_cast<float>(picture.Height());
    u = s.Spread(a->texture.x * width, b->texture.x * width, c->texture.x * width);
    v = s.Spread(a->texture.y * height, b->texture.y * height, c->texture.y * height);
  }
};

/// One way through the pixels of a row for everything that a brush can do.
void FillRow(Colour8* row, Span span, double y, const Texture* texture, const Tint& tint,
             Brush::Blend blend) {
  Sampler::Place u = 0, v = 0, stepU = 0, stepV = 0;
  if (texture) {
    double x = static_cast<double>(span.first) + 0.5;
    u = Sampler::At(texture->u.At(x, y)), v = Sampler::At(texture->v.At(x, y));
    // Each step is off by 2^-25 texels at most, which adds up to 2^-13 over 4096 pixels.
    stepU = Sampler::At(texture->u.perX), stepV = Sampler::At(texture->v.perX);
  }
  Channels tone = Widen(tint.colour);
  for (int64_t x = span.first; x < span.end; ++x, u += stepU, v += stepV) {
    // White without a picture: Scale(255 * tone) gives back exactly the tone.
    Channels colour = texture ? texture->sampler.Read(u, v) : Even(255);
    if (colour[3] == 0) continue;
    if (!tint.even) tone = Widen(tint.At(static_cast<double>(x) + 0.5, y));
    colour = Scale(colour * tone);
    Blend(row[x], colour, blend);
  }
}

bool Outside(const Shape& shape, const PaintBatch::Area& clip, const Band& band) {
  auto [a, b, c] = shape.vertices;
  auto [left, right] = std::minmax({a->position.x, b->position.x, c->position.x});
  auto [top, bottom] = std::minmax({a->position.y, b->position.y, c->position.y});
  return right < static_cast<float>(clip.left) || left > static_cast<float>(clip.right) ||
         bottom < static_cast<float>(std::max(clip.top, band.top)) ||
         top > static_cast<float>(std::min(clip.bottom, band.bottom));
}

void FillTriangle(Shape shape, const PaintBatch& batch, const Band& band) {
  // The cheap test comes first, because each band goes through all triangles of the batch. Corners
  // are filled in by Prepare() and mean nothing before it.
  if (Outside(shape, batch.clip, band) || !shape.Prepare()) return;
  auto [a, b, c] = shape.corners;
  auto [top, bottom] = std::minmax({a.y, b.y, c.y});
  // The shift rounds down, below 0 as well. Corners from 1.25 to 3.5 are 320 to 896 and give rows
  // 1 to 3; CutAt empties those whose centres lie outside.
  int64_t first = std::max<int64_t>(std::max(batch.clip.top, band.top), top >> 8);
  int64_t end = std::min<int64_t>(std::min(batch.clip.bottom, band.bottom), (bottom >> 8) + 1);
  if (first >= end) return;
  Tint tint(shape);
  std::optional<Texture> texture;
  if (batch.picture) texture.emplace(shape, *batch.picture);
  for (int64_t y = first; y < end; ++y) {
    // Starting from the clip keeps the span inside it. FillRow checks no bounds, so the clip must
    // not reach beyond the band's width.
    Span span{batch.clip.left, batch.clip.right};
    int64_t centre = y * 256 + 128;
    span.CutAt(a, b, centre);
    span.CutAt(b, c, centre);
    span.CutAt(c, a, centre);
    if (span.first >= span.end) continue;
    FillRow(band.pixels + (y - band.top) * band.width, span, static_cast<double>(y) + 0.5,
            texture ? &*texture : nullptr, tint, batch.blend);
  }
}

}  // namespace

// Goes in the order of the indices, as later triangles are blended over earlier ones. One or two
// indices left at the end are ignored.
void Rasterise(const PaintBatch& batch, const Band& band) {
  const auto& vertices = batch.vertices;
  const auto& indices = batch.indices;
  for (size_t i = 0; i + 2 < indices.size(); i += 3) {
    FillTriangle(
        {{&vertices[indices[i]], &vertices[indices[i + 1]], &vertices[indices[i + 2]]}, {}}, batch,
        band);
  }
}
