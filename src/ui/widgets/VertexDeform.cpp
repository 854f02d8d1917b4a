/*
 * Overwrites vertex positions of a mesh, index by index, with stored points.
 */
#include "ui/widgets/VertexDeform.h"

#include "engine/drawing/Triangles.h"
#include "engine/objects/Members.h"

MEMBERS(VertexDeform)

void VertexDeform::SetVertices(std::vector<Vector2> corners) {
  corners_ = std::move(corners);
  MarkVerticesChanged();
}

void VertexDeform::ModifyMesh(Triangles& mesh) {
  // Guards the access to corners_[i] below; surplus points are simply not used.
  if (!Enabled() || corners_.size() < mesh.vertices.size()) return;
  for (std::size_t i = 0; i < mesh.vertices.size(); ++i) mesh.vertices[i].position = corners_[i];
}
