#pragma once

#include "engine/values/Ref.h"
#include "engine/world/Bounds.h"
#include "engine/world/Mesh.h"
#include "engine/world/Renderer.h"

/// Shows a mesh that stands in the world.
class MeshRenderer : public Renderer {
 public:
  Ref<Mesh> mesh;  ///< clones share it

  Bounds WorldBounds() const;

  Vector3 SortingPoint() const override { return WorldBounds().Centre(); }
  bool MayShow(const ScenePainter& painter) const override;
  void Draw(ScenePainter& painter) override;
};
