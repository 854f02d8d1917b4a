#pragma once

#include <vector>

#include "engine/math/Vector2.h"
#include "engine/widgets/MeshEffect.h"

/// Moves the corners of an image to given points, in the widget's space.
class VertexDeform : public MeshEffect {
 public:
  /// Fewer than it has corners leave it as it is.
  void SetVertices(std::vector<Vector2> corners);
  void ModifyMesh(Triangles& mesh) override;

 private:
  std::vector<Vector2> corners_;
};
