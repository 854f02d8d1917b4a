#pragma once

#include "engine/assets/Texture.h"
#include "engine/widgets/Graphic.h"

/// Shows a texture, or a part of it, on a single rectangle; without one it shows nothing. For what
/// code paints, and for pictures cut out of an atlas.
class RawImage : public Graphic {
 public:
  Property<Handle<Texture>> texture{this};
  /// The part shown, in parts of the texture's size.
  Property<Rect> textureRect{this, {0, 0, 1, 1}};

 protected:
  void BuildMesh(Triangles& mesh, Rect area) override;
  const Picture* Pixels() const override;
};
