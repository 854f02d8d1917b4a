#pragma once

#include <vector>

#include "engine/math/Colour.h"
#include "engine/math/Vector3.h"

/// Triangles in space: every three indices are one, and show from both sides. Colours and texture
/// coordinates belong to the vertices in the same places; missing ones are white and zero.
struct Mesh {
  std::vector<Vector3> vertices;
  std::vector<Vector2> texture;
  std::vector<Colour> colours;
  std::vector<int> triangles;
};
