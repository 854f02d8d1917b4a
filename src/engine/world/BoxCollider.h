#pragma once

#include "engine/world/Bounds.h"
#include "engine/world/Listed.h"
#include "engine/world/Ray.h"

/// A box in space that rays hit and that limits where cameras go. It turns and grows with its
/// object.
class BoxCollider : public Listed<BoxCollider> {
 public:
  Vector3 centre, size{1, 1, 1};  ///< in the object's own space

  Bounds WorldBounds() const;

  /// All that the ray meets, the nearest first.
  static std::vector<Handle<BoxCollider>> Hit(const Ray& ray);
};
