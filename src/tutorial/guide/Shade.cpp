#include "tutorial/guide/Shade.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/objects/Members.h"

MEMBERS(Shade, opening, cornerRadius)

/// A fan of triangles from each corner of the area to the round corner of the opening, and two
/// triangles along each side.
void Shade::BuildMesh(Triangles& mesh, Rect area) {
  if (opening->width <= 0 || opening->height <= 0) return mesh.AddRect(area, {}, *colour);
  constexpr int kSteps = 6;
  constexpr float kQuarter = std::numbers::pi_v<float> / 2;
  const float radius = std::min({*cornerRadius, opening->width / 2, opening->height / 2});
  auto add = [&](Vector2 at) {
    mesh.vertices.push_back({at, *colour, {}});
    return int(mesh.vertices.size()) - 1;
  };
  auto join = [&](int a, int b, int c) {
    for (int vertex : {a, b, c}) mesh.indices.push_back(vertex);
  };
  // Lower left, lower right, upper right, upper left.
  constexpr Vector2 kCorners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
  for (int i = 0; i < 4; ++i) {
    const Vector2 inwards = Vector2(1, 1) - kCorners[i] * 2;
    const Vector2 middle =
        area.Min() + opening->Min() + kCorners[i] * opening->Size() + inwards * radius;
    const int corner = add(area.Min() + kCorners[i] * area.Size());
    for (int step = 0; step <= kSteps; ++step) {
      const float angle = kQuarter * (float(i) + 2 + float(step) / kSteps);
      const int point = add(middle + Vector2(std::cos(angle), std::sin(angle)) * radius);
      if (step > 0) join(corner, point - 1, point);
    }
  }
  constexpr int kEach = kSteps + 2;
  for (int i = 0; i < 4; ++i) {
    const int corner = i * kEach, next = (i + 1) % 4 * kEach;
    join(corner, corner + kEach - 1, next);
    join(next, corner + kEach - 1, next + 1);
  }
}
