#pragma once

#include <optional>

#include "engine/math/Rect.h"
#include "engine/world/Listed.h"

/// A rectangle that rays hit where depth plays no part: only x and y of the world count.
class BoxCollider2D : public Listed<BoxCollider2D> {
 public:
  /// In the object's own space. Without it, a widget's own rectangle counts.
  std::optional<Rect> area;

  /// All that the ray meets, the nearest first. Without a direction: all that contain the point.
  static std::vector<Handle<BoxCollider2D>> Hit(Vector2 origin, Vector2 direction = {});

 private:
  Rect Area() const;
};
