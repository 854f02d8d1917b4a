#pragma once

#include "engine/drawing/Painter.h"
#include "engine/world/Drawable.h"
#include "engine/world/Material.h"

/// Something in the world that a material fills.
class Renderer : public Drawable {
 public:
  /// May be missing: then nothing changes the colours.
  Handle<Material> sharedMaterial;

  /// A copy that this renderer alone uses from now on.
  Material& OwnMaterial();

 protected:
  Brush Filling(const Picture* picture) const;

 private:
  std::unique_ptr<Material> own_;
};
