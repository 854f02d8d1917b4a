/*
 * Finds the middle of the upright box around the vertices, which is not their average: 0, 0 and 4
 * give 2.
 */
#include "engine/world/Mesh.h"

Vector3 Mesh::Centre() const {
  if (vertices.empty()) return {};
  Vector3 least = vertices[0], most = least;
  for (Vector3 v : vertices) {
    least = {std::min(least.x, v.x), std::min(least.y, v.y), std::min(least.z, v.z)};
    most = {std::max(most.x, v.x), std::max(most.y, v.y), std::max(most.z, v.z)};
  }
  return (least + most) / 2;
}
