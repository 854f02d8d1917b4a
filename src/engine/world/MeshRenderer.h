#pragma once

#include "engine/values/Ref.h"
#include "engine/world/Bounds.h"
#include "engine/world/Mesh.h"
#include "engine/world/Renderer.h"

/// Shows a mesh that stands in the world.
class MeshRenderer : public Renderer {
 public:
  Ref<Mesh> mesh;  ///< clones share it
  Colour colour;   ///< multiplies those of the mesh and the material, to fade and tint it

  Bounds WorldBounds() const;

  bool MayShow(const ScenePainter& painter) const override;
  void Draw(ScenePainter& painter) override;
};
