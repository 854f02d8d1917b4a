#pragma once

#include "engine/assets/Texture.h"
#include "engine/drawing/ImageMesh.h"

/// A picture to show, or a part of a larger one.
///
/// content/pictures/NAME.svg says all about itself. For other pictures, NAME.json may tell the size
/// and border, or cut the sprite out of a sheet; lengths are pixels, counted from the lower left:
/// { "picture": "sheet", "area": [0, 64, 32, 32], "border": [8, 8, 8, 8], "density": 2 }
///
/// What players install has it so for all small pictures, which lie together in sheets.
class Sprite : public Asset {
 public:
  /// So many of a picture's units make one of the world's.
  static constexpr float kUnits = 100;

  /// All of the texture, in the size and with the border that its picture names.
  explicit Sprite(Handle<Texture> texture);
  Sprite(Handle<Texture> texture, ImagePart part) : texture(texture), part(part) {}

  Handle<Texture> texture;
  ImagePart part;

  const Picture& Pixels() const { return texture->picture; }
};
