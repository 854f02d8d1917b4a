/*
 * Splits triangles along the whole-number lines of their texture coordinates, so that a repeated
 * texture can be shown one repeat at a time. The constructor takes the triangles through
 * CutTriangle, Cut and Keep and stores each corner of a piece as shares of the triangle's three
 * corners, without positions. AddPieces blends the positions and colours of the mesh by these
 * shares, so a mesh has to pass Fits before its pieces are added.
 */
#include "engine/drawing/RepeatTexture.h"

#include <algorithm>
#include <cmath>
#include <utility>

// Equal colours return early and stay exact. Otherwise the added half turns truncation into
// rounding, 127.5 becoming 128, and the clamp keeps shares with a rounded sum from leaving the
// range of a byte.
static Colour8 Mix(const Vertex* const (&of)[3], const std::array<float, 3>& shares) {
  if (of[0]->colour == of[1]->colour && of[0]->colour == of[2]->colour) return of[0]->colour;
  auto channel = [&](uint8_t Colour8::*channel) {
    float sum = 0;
    for (int k = 0; k < 3; ++k) sum += shares[k] * static_cast<float>(of[k]->colour.*channel);
    return static_cast<uint8_t>(std::clamp(sum + 0.5f, 0.0f, 255.0f));
  };
  return {channel(&Colour8::r), channel(&Colour8::g), channel(&Colour8::b), channel(&Colour8::a)};
}

/// What is left of a triangle after up to four cuts, each of which adds at most one corner.
struct RepeatTexture::Polygon {
  // Three corners and one more for each of four cuts make seven; Add does not check the bound, so
  // a fifth cut would need a larger array.
  std::array<Corner, 7> corners;
  int count = 0;

  void Add(const Corner& corner) { corners[count++] = corner; }
};

/// Keeps the side of the line where sign * (coordinate - edge) is not negative.
RepeatTexture::Polygon RepeatTexture::Cut(const Polygon& polygon, float Vector2::*axis, float edge,
                                          float sign) {
  Polygon kept;
  for (int i = 0; i < polygon.count; ++i) {
    const Corner &a = polygon.corners[i], &b = polygon.corners[(i + 1) % polygon.count];
    float da = sign * (a.texture.*axis - edge), db = sign * (b.texture.*axis - edge);
    if (da >= 0) kept.Add(a);
    if ((da >= 0) == (db >= 0)) continue;
    // One distance is negative and the other is not, so the divisor is never zero. An edge at 1
    // between 0.5 and 1.5 gives -0.5 / -1, halfway.
    float t = da / (da - db);
    Corner between{{}, Vector2::Lerp(a.texture, b.texture, t)};
    for (int k = 0; k < 3; ++k) {
      between.shares[k] = a.shares[k] + (b.shares[k] - a.shares[k]) * t;
    }
    kept.Add(between);
  }
  return kept;
}

RepeatTexture::RepeatTexture(const Triangles& mesh) : indices_(mesh.indices) {
  texture_.reserve(mesh.vertices.size());
  for (const Vertex& vertex : mesh.vertices) texture_.push_back(vertex.texture);
  for (size_t i = 0; i + 2 < indices_.size(); i += 3) CutTriangle(i);
}

void RepeatTexture::CutTriangle(size_t triangle) {
  /// Beyond this many repeats within a triangle nobody sees a pattern any more.
  constexpr float kMostRepeats = 1000;
  Polygon whole;
  for (int k = 0; k < 3; ++k) {
    Corner corner{{}, texture_[indices_[triangle + k]]};
    corner.shares[k] = 1;
    whole.Add(corner);
  }
  auto cells = [&](float Vector2::*axis) {
    const auto& [a, b, c, _1, _2, _3, _4] = whole.corners;
    auto [least, most] = std::minmax({a.texture.*axis, b.texture.*axis, c.texture.*axis});
    // Whole numbers around the coordinates: 0.25 to 2.5 gives 0 to 3, three cells. Coordinates
    // that all equal 2 would give none, so at least one cell is kept.
    return std::pair(std::floor(least), std::max(std::ceil(most), std::floor(least) + 1));
  };
  auto [left, right] = cells(&Vector2::x);
  auto [bottom, top] = cells(&Vector2::y);
  // Written with a negation so that a product that is not a number also ends here and does not
  // reach the loops; the triangle then stays in one piece.
  if (!((right - left) * (top - bottom) <= kMostRepeats)) {
    return Keep(triangle, whole, {left, bottom});
  }
  for (float u = left; u < right; ++u) {
    Polygon column = Cut(Cut(whole, &Vector2::x, u, 1), &Vector2::x, u + 1, -1);
    for (float v = bottom; v < top; ++v) {
      Keep(triangle, Cut(Cut(column, &Vector2::y, v, 1), &Vector2::y, v + 1, -1), {u, v});
    }
  }
}

void RepeatTexture::Keep(size_t triangle, const Polygon& polygon, Vector2 cell) {
  if (polygon.count < 3) return;
  pieces_.push_back({triangle, corners_.size(), corners_.size() + polygon.count});
  for (int i = 0; i < polygon.count; ++i) {
    Corner corner = polygon.corners[i];
    // Coordinate 2.25 in cell 2 becomes 0.25. For a triangle left whole, the clamp flattens
    // everything beyond its first cell.
    corner.texture = {std::clamp(corner.texture.x - cell.x, 0.0f, 1.0f),
                      std::clamp(corner.texture.y - cell.y, 0.0f, 1.0f)};
    corners_.push_back(corner);
  }
}

bool RepeatTexture::Fits(const Triangles& mesh) const {
  return std::ranges::equal(mesh.vertices, texture_, {}, &Vertex::texture) &&
         mesh.indices == indices_;
}

void RepeatTexture::AddPieces(const Triangles& mesh, const Matrix4& placement, Rect area,
                              Triangles& pieces) const {
  const Vertex* of[3] = {};
  Vector2 corners[3];
  size_t triangle = indices_.size();
  for (const Piece& piece : pieces_) {
    if (triangle != std::exchange(triangle, piece.triangle)) {
      for (int k = 0; k < 3; ++k) {
        of[k] = &mesh.vertices[indices_[triangle + k]];
        corners[k] = placement.Point(of[k]->position).XY();
      }
    }
    const int first = int(pieces.vertices.size());
    Vector2 least, most;
    for (size_t i = piece.first; i < piece.end; ++i) {
      auto [a, b, c] = corners_[i].shares;
      Vector2 at = corners[0] * a + corners[1] * b + corners[2] * c;
      least = i == piece.first ? at : Vector2{std::min(least.x, at.x), std::min(least.y, at.y)};
      most = i == piece.first ? at : Vector2{std::max(most.x, at.x), std::max(most.y, at.y)};
      pieces.vertices.push_back({at, Mix(of, corners_[i].shares), corners_[i].texture});
    }
    if (!area.Meets(Rect::Between(least, most))) {
      pieces.vertices.resize(first);
      continue;
    }
    // A fan from the first corner, which fills the piece because cuts leave a triangle convex:
    // five corners give three triangles.
    for (int i = first + 2; i < int(pieces.vertices.size()); ++i) {
      pieces.indices.insert(pieces.indices.end(), {first, i - 1, i});
    }
  }
}
