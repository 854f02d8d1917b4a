#include "engine/drawing/RepeatTexture.h"

#include <cmath>

namespace {

using Polygon = std::vector<Vertex>;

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
  for (size_t i = 0; i < polygon.size(); ++i) {
    const Vertex &a = polygon[i], &b = polygon[(i + 1) % polygon.size()];
    float da = sign * (a.texture.*axis - edge), db = sign * (b.texture.*axis - edge);
    if (da >= 0) kept.push_back(a);
    if ((da >= 0) != (db >= 0)) kept.push_back(Between(a, b, da / (da - db)));
  }
  return kept;
}

void AddPiece(Triangles& to, const Polygon& polygon, Vector2 cell) {
  int first = static_cast<int>(to.vertices.size());
  for (Vertex v : polygon) {
    v.texture = {std::clamp(v.texture.x - cell.x, 0.0f, 1.0f),
                 std::clamp(v.texture.y - cell.y, 0.0f, 1.0f)};
    to.vertices.push_back(v);
  }
  for (int i = 2; i < static_cast<int>(polygon.size()); ++i) {
    to.indices.insert(to.indices.end(), {first, first + i - 1, first + i});
  }
}

struct Cells {
  float first, end;
};
Cells CellsOf(const Polygon& triangle, float Vector2::*axis) {
  auto [least, most] = std::minmax(
      {triangle[0].texture.*axis, triangle[1].texture.*axis, triangle[2].texture.*axis});
  return {std::floor(least), std::max(std::ceil(most), std::floor(least) + 1)};
}

}  // namespace

Triangles RepeatTexture(const Triangles& triangles) {
  Triangles pieces;
  for (size_t i = 0; i + 2 < triangles.indices.size(); i += 3) {
    Polygon triangle;
    for (size_t k = i; k < i + 3; ++k) triangle.push_back(triangles.vertices[triangles.indices[k]]);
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
  return pieces;
}
