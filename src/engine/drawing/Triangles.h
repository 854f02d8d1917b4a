#pragma once

#include <vector>

#include "engine/drawing/Colour8.h"
#include "engine/math/Rect.h"

/// Texture coordinates run from (0, 0) at the picture's lower left to (1, 1) at its upper right;
/// beyond that the picture repeats.
struct Vertex {
  Vector2 position;
  Colour8 colour;
  Vector2 texture;
};

/// A flat mesh: every three indices are a triangle.
struct Triangles {
  std::vector<Vertex> vertices;
  std::vector<int> indices;

  void Clear();
  /// The upright rectangle around all vertices.
  Rect Bounds() const;
  /// Adds an upright rectangle.
  void AddRect(Rect area, Rect texture, Colour8 colour);
  /// Makes one of the four vertices from `first` on: lower left, upper left, upper right, lower
  /// right.
  void SetRect(int first, Rect area, Rect texture, Colour8 colour);
};
