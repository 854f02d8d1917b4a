/*
 * Draws a sprite as one textured rectangle around the object's place, and tests the same rectangle
 * to tell whether it may show.
 */
#include "engine/world/SpriteRenderer.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/ScenePainter.h"

MEMBERS(SpriteRenderer, sprite, colour, flipX, flipY)

static Rect AreaOf(const Sprite& sprite) {
  // A part of 200 by 100 units becomes {-1, -0.5, 2, 1}.
  Vector2 size = sprite.part.size / Sprite::kUnits;
  return {-size.x / 2, -size.y / 2, size.x, size.y};
}

bool SpriteRenderer::MayShow(const ScenePainter& painter) const {
  return sprite && painter.Sees(AreaOf(*sprite), GetTransform().LocalToWorld());
}

void SpriteRenderer::Draw(ScenePainter& painter) {
  if (!sprite) return;
  Rect texture = sprite->part.texture;
  // Only the texture is turned round, not the shape: x 0.25 with width 0.5 becomes x 0.75 with
  // width -0.5, read backwards.
  if (flipX) texture = {texture.x + texture.width, texture.y, -texture.width, texture.height};
  if (flipY) texture = {texture.x, texture.y + texture.height, texture.width, -texture.height};

  static Triangles quad;  // kept for its memory
  quad.Clear();
  quad.AddRect(AreaOf(*sprite), texture, colour);
  painter.Draw(quad, Filling(&sprite->Pixels()), GetTransform().LocalToWorld());
}
