#include "engine/drawing/RepeatTexture.h"

#include <array>
#include <cmath>

namespace {

/// What is left of a triangle after up to four cuts, each of which adds at most one corner.
struct Polygon {
  std::array<Vertex, 7> corners;
  int count = 0;

  void Add(const Vertex& corner) { corners[count++] = corner; }
};

/// Beyond this many repeats within a triangle nobody sees a pattern any more.
constexpr float kMostRepeats = 1000;

Vertex Between(const Vertex& a, const Vertex& b, float t) {
  return {Vector2::Lerp(a.position, b.position, t),
          Colour8(Colour::Lerp(Colour(a.colour), Colour(b.colour), t)),
          Vector2::Lerp(a.texture, b.texture, t)};
}

/// Keeps the side of the line where sign * (coordinate - edge) is not negative.
Polygon Cut(const Polygon& polygon, float Vector2::*axis, float edge, float sign) {
  Polygon kept;
  for (int i = 0; i < polygon.count; ++i) {
    const Vertex &a = polygon.corners[i], &b = polygon.corners[(i + 1) % polygon.count];
    float da = sign * (a.texture.*axis - edge), db = sign * (b.texture.*axis - edge);
    if (da >= 0) kept.Add(a);
    if ((da >= 0) != (db >= 0)) kept.Add(Between(a, b, da / (da - db)));
  }
  return kept;
}

void AddPiece(Triangles& to, const Polygon& polygon, Vector2 cell) {
  int first = static_cast<int>(to.vertices.size());
  for (int i = 0; i < polygon.count; ++i) {
    Vertex v = polygon.corners[i];
    v.texture = {std::clamp(v.texture.x - cell.x, 0.0f, 1.0f),
                 std::clamp(v.texture.y - cell.y, 0.0f, 1.0f)};
    to.vertices.push_back(v);
  }
  for (int i = 2; i < polygon.count; ++i) {
    to.indices.insert(to.indices.end(), {first, first + i - 1, first + i});
  }
}

struct Cells {
  float first, end;
};
Cells CellsOf(const Polygon& triangle, float Vector2::*axis) {
  const auto& [a, b, c, _1, _2, _3, _4] = triangle.corners;
  auto [least, most] = std::minmax({a.texture.*axis, b.texture.*axis, c.texture.*axis});
  return {std::floor(least), std::max(std::ceil(most), std::floor(least) + 1)};
}

}  // namespace

void RepeatTexture(const Triangles& triangles, Triangles& pieces) {
  for (size_t i = 0; i + 2 < triangles.indices.size(); i += 3) {
    Polygon triangle;
    for (size_t k = i; k < i + 3; ++k) triangle.Add(triangles.vertices[triangles.indices[k]]);
    Cells x = CellsOf(triangle, &Vector2::x), y = CellsOf(triangle, &Vector2::y);
    if (!((x.end - x.first) * (y.end - y.first) <= kMostRepeats)) {
      AddPiece(pieces, triangle, {x.first, y.first});
      continue;
    }
    for (float u = x.first; u < x.end; ++u) {
      Polygon column = Cut(Cut(triangle, &Vector2::x, u, 1), &Vector2::x, u + 1, -1);
      for (float v = y.first; v < y.end; ++v) {
        AddPiece(pieces, Cut(Cut(column, &Vector2::y, v, 1), &Vector2::y, v + 1, -1), {u, v});
      }
    }
  }
}
