#pragma once

#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Colour.h"
#include "engine/math/Vector3.h"

/// Triangles in space: every three indices are one, seen from both sides. Colours and texture
/// coordinates belong to the vertices of the same place; missing ones are white and zero.
class Mesh : public Asset {
 public:
  std::vector<Vector3> vertices;
  std::vector<Vector2> texture;
  std::vector<Colour> colours;
  std::vector<int> triangles;

  /// The middle of the box around all vertices.
  Vector3 Centre() const;
};
