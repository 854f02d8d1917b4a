#include "engine/drawing/Triangles.h"

void Triangles::Clear() {
  vertices.clear();
  indices.clear();
}

void Triangles::AddRect(Rect area, Rect texture, Colour8 colour) {
  AddQuadIndices(static_cast<int>(vertices.size()));
  Vector2 a = area.Min(), b = area.Max(), t = texture.Min(), u = texture.Max();
  vertices.push_back({a, colour, t});
  vertices.push_back({{a.x, b.y}, colour, {t.x, u.y}});
  vertices.push_back({b, colour, u});
  vertices.push_back({{b.x, a.y}, colour, {u.x, t.y}});
}

void Triangles::AddQuadIndices(int first) {
  for (int i : {0, 1, 2, 0, 2, 3}) indices.push_back(first + i);
}
