#pragma once

#include "engine/assets/Texture.h"

/// How renderers fill what they show. Whoever changes a shared one changes all that use it.
class Material : public Asset {
 public:
  Handle<Texture> texture;  ///< for meshes; sprites bring their own
  Vector2 textureScale{1, 1};
  Colour colour;
  /// Counts double, so that this is neutral and more makes brighter.
  Colour tint{0.5f, 0.5f, 0.5f, 0.5f};
  /// Seconds in which it fades out and comes back, again and again; 0 keeps it steady.
  float pulse = 0;

  /// What all of that makes of white at this moment.
  Colour Shade() const;
};
