#include "engine/world/SpriteRenderer.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/ScenePainter.h"

MEMBERS(SpriteRenderer, sprite, colour, flipX, flipY)

void SpriteRenderer::Draw(ScenePainter& painter) {
  if (!sprite) return;
  Vector2 size = sprite->part.size / Sprite::kUnits;
  Rect texture = sprite->part.texture;
  if (flipX) texture = {texture.x + texture.width, texture.y, -texture.width, texture.height};
  if (flipY) texture = {texture.x, texture.y + texture.height, texture.width, -texture.height};

  static Triangles quad;  // kept for its memory
  quad.Clear();
  quad.AddRect({-size.x / 2, -size.y / 2, size.x, size.y}, texture, colour);
  painter.Draw(quad, Filling(&sprite->Pixels()), GetTransform().LocalToWorld());
}
