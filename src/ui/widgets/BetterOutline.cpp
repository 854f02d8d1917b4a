#include <cmath>
#include <numbers>

#include "engine/objects/Members.h"
#include "engine/widgets/Shadow.h"

namespace {

/// Draws an outline of `effectColour` around an image or text, made of copies on an ellipse. Texts
/// that stand on the map or a painting need one.
class BetterOutline : public Shadow {
 public:
  Property<int> vertexMultiplier{this, 4};  ///< how many copies

  void ModifyMesh(Triangles& mesh) override;
};

}  // namespace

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
