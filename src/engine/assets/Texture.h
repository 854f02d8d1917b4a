#pragma once

#include "engine/content/Asset.h"
#include "engine/drawing/Picture.h"

/// Pixels that sprites and materials share. Whoever paints on them changes what all of these show.
class Texture : public Asset {
 public:
  explicit Texture(Picture picture) : picture(std::move(picture)) {}

  Picture picture;
};
