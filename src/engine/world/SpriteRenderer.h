#pragma once

#include "engine/assets/Sprite.h"
#include "engine/world/Renderer.h"

/// Shows a sprite that stands in the world, its middle at the object's place. A hundred of the
/// sprite's units make one of the world's.
class SpriteRenderer : public Renderer {
 public:
  Handle<Sprite> sprite;
  Colour colour;
  bool flipX = false, flipY = false;

  bool MayShow(const ScenePainter& painter) const override;
  void Draw(ScenePainter& painter) override;
};
