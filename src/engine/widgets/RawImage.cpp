/*
 * Draws the chosen part of a texture as one rectangle, tinted with the graphic's colour.
 */
#include "engine/widgets/RawImage.h"

#include "engine/objects/Members.h"

MEMBERS(RawImage, texture, textureRect)

const Picture* RawImage::Pixels() const { return *texture ? &texture->get()->picture : nullptr; }

void RawImage::BuildMesh(Triangles& mesh, Rect area) {
  if (*texture) mesh.AddRect(area, *textureRect, *colour);
}
