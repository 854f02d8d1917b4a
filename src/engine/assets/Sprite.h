#pragma once

#include "engine/assets/Texture.h"
#include "engine/drawing/ImageMesh.h"

/// A picture to show, or a part of a larger one.
class Sprite : public Asset {
 public:
  /// All of the texture, in the size and with the border that its picture names.
  explicit Sprite(Handle<Texture> texture);
  Sprite(Handle<Texture> texture, ImagePart part) : texture(texture), part(part) {}

  Handle<Texture> texture;
  ImagePart part;

  const Picture& Pixels() const { return texture->picture; }
};
