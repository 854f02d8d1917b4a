#pragma once

#include "engine/drawing/Painter.h"
#include "engine/world/Drawable.h"
#include "engine/world/Material.h"

/// Something in the world that a material fills. What hangs below a canvas is shown there, among
/// the widgets: a figure, an effect or a tile on a page. Its units are those of the canvas.
class Renderer : public Drawable {
 public:
  /// May be missing: then nothing changes the colours.
  Handle<Material> sharedMaterial;

  /// A copy that this renderer alone uses from now on.
  Material& OwnMaterial();

  bool SeenBy(const Camera&) const override { return !IsBelowCanvas(); }

 protected:
  // Those who override these call them.
  void OnEnable() override;
  void OnDisable() override;

  Brush Filling(const Picture* picture) const;

 private:
  bool IsBelowCanvas() const;

  std::unique_ptr<Material> own_;
  mutable std::optional<std::uint32_t> placeSeen_;
  mutable bool belowCanvas_ = false;
};
