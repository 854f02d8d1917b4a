#pragma once

#include <vector>

#include "engine/math/Colour.h"
#include "engine/math/Vector2.h"
#include "engine/objects/Property.h"
#include "engine/widgets/MeshEffect.h"

/// Draws what its object shows once more, behind it, moved and in one colour.
class Shadow : public MeshEffect {
 public:
  Property<Colour> effectColour{this, {0, 0, 0, 0.5f}};
  Property<Vector2> effectDistance{this, {1, -1}};

  void ModifyMesh(Triangles& mesh) override {
    if (Enabled()) AddCopies(mesh, {*effectDistance});
  }

 protected:
  void OnChanged(const void*) override { MarkVerticesChanged(); }

  /// Puts a copy for each of the distances behind the mesh, the first one hindmost.
  void AddCopies(Triangles& mesh, const std::vector<Vector2>& distances) const;
};
