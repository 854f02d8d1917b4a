/*
 * Grows a mesh of upright rectangles, each made of four vertices and two triangles, and measures
 * it.
 */
#include "engine/drawing/Triangles.h"

void Triangles::Clear() {
  vertices.clear();
  indices.clear();
}

Rect Triangles::Bounds() const {
  if (vertices.empty()) return {};
  // Starting from a real vertex keeps the origin out of the result: corners (5, 5) and (9, 7) give
  // just that span.
  Vector2 least = vertices[0].position, most = least;
  for (const Vertex& vertex : vertices) {
    Vector2 p = vertex.position;
    least = {std::min(least.x, p.x), std::min(least.y, p.y)};
    most = {std::max(most.x, p.x), std::max(most.y, p.y)};
  }
  return Rect::Between(least, most);
}

void Triangles::AddRect(Rect area, Rect texture, Colour8 colour) {
  int first = static_cast<int>(vertices.size());
  vertices.resize(vertices.size() + 4);
  SetRect(first, area, texture, colour);
}

// The four vertices must exist already. The indices are appended, so a second call with the same
// `first` adds its triangles again.
void Triangles::SetRect(int first, Rect area, Rect texture, Colour8 colour) {
  Vector2 a = area.Min(), b = area.Max(), t = texture.Min(), u = texture.Max();
  vertices[first] = {a, colour, t};
  vertices[first + 1] = {{a.x, b.y}, colour, {t.x, u.y}};
  vertices[first + 2] = {b, colour, u};
  vertices[first + 3] = {{b.x, a.y}, colour, {u.x, t.y}};
  for (int i : {0, 1, 2, 0, 2, 3}) indices.push_back(first + i);
}
