#pragma once

#include "engine/drawing/Triangles.h"

/// Distances from the four edges, in pixels of a picture.
struct Border {
  float left = 0, bottom = 0, right = 0, top = 0;
  bool operator==(const Border&) const = default;
};

/// A picture or a part of it: where its texture coordinates lie, its size in pixels, and the border
/// that keeps its size when the rest stretches.
struct ImagePart {
  Rect texture{0, 0, 1, 1};
  Vector2 size{};
  Border border{};
};

/// The ways of filling a rectangle from nothing (0) to all of it (1).
enum class ImageFill {
  LeftToRight,
  RightToLeft,
  Upwards,
  Downwards,
  Clockwise,  ///< from the top, around the middle
  CounterClockwise
};

void AddImage(Triangles& to, Rect area, const ImagePart& part, Colour8 colour);
/// The corners keep their size, `unitsPerPixel` large; the edges stretch along themselves. An area
/// too small for its corners shrinks them.
void AddSlicedImage(Triangles& to, Rect area, const ImagePart& part, Colour8 colour,
                    float unitsPerPixel = 1);
void AddFilledImage(Triangles& to, Rect area, const ImagePart& part, Colour8 colour, ImageFill fill,
                    float amount);
