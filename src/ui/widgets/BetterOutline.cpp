#include "ui/widgets/BetterOutline.h"

#include <cmath>
#include <numbers>

#include "engine/objects/Members.h"

MEMBERS(BetterOutline, vertexMultiplier)

void BetterOutline::ModifyMesh(Triangles& mesh) {
  if (!Enabled() || vertexMultiplier < 1) return;
  const float step = std::numbers::pi_v<float> / float(vertexMultiplier);
  std::vector<Vector2> distances;
  for (int copy = 0; copy < vertexMultiplier; ++copy) {
    const float angle = step * float(1 + 2 * copy);
    distances.push_back({std::sin(angle) * effectDistance->x, std::cos(angle) * effectDistance->y});
  }
  AddCopies(mesh, distances);
}
