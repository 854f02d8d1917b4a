#pragma once

#include "engine/drawing/Picture.h"
#include "engine/drawing/Triangles.h"

/// A picture or a part of it: where its texture coordinates lie, its size in units, and the border
/// that keeps its size when the rest is stretched.
struct ImagePart {
  Rect texture{0, 0, 1, 1};
  Vector2 size{};
  Border border{};

  static ImagePart Whole(const Picture& picture) {
    return {{0, 0, 1, 1}, picture.Size(), picture.border};
  }
};

/// The ways of filling a rectangle from nothing (0) to all of it (1).
enum class ImageFill {
  LeftToRight,
  RightToLeft,
  Upwards,
  Downwards,
  Clockwise,  ///< around the middle, from the top
  CounterClockwise
};

void AddImage(Triangles& to, Rect area, const ImagePart& part, Colour8 colour);
/// The border is drawn `scale` times its size, or smaller where the area has no room for it.
void AddSlicedImage(Triangles& to, Rect area, const ImagePart& part, Colour8 colour,
                    float scale = 1);
void AddFilledImage(Triangles& to, Rect area, const ImagePart& part, Colour8 colour, ImageFill fill,
                    float amount);
