/*
 * Places a mesh in the world by its object's matrix, for its bounds, the check whether it may
 * show, and the drawing. Its colour is multiplied into the material's tint; without a material the
 * texture scale is 1.
 */
#include "engine/world/MeshRenderer.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/ScenePainter.h"

MEMBERS(MeshRenderer, mesh, colour)

Bounds MeshRenderer::WorldBounds() const {
  const Matrix4& toWorld = GetTransform().LocalToWorld();
  // Without vertices, a box of no size at the object's place.
  if (!mesh || mesh->vertices.empty()) return {toWorld.origin, toWorld.origin};
  // A copy, since clones share the mesh.
  std::vector<Vector3> corners = mesh->vertices;
  for (Vector3& corner : corners) corner = toWorld.Point(corner);
  return Bounds::Around(corners);
}

bool MeshRenderer::MayShow(const ScenePainter& painter) const {
  return mesh && painter.Sees(*mesh, GetTransform().LocalToWorld());
}

void MeshRenderer::Draw(ScenePainter& painter) {
  if (!mesh) return;
  bool textured = sharedMaterial && sharedMaterial->texture;
  Brush filling = Filling(textured ? &sharedMaterial->texture->picture : nullptr);
  filling.tint = filling.tint * colour;
  painter.Draw(*mesh, filling, GetTransform().LocalToWorld(),
               sharedMaterial ? sharedMaterial->textureScale : Vector2{1, 1});
}
