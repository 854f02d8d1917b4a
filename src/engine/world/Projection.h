#pragma once

#include "engine/math/Matrix4.h"

/// Takes points of the world to a flat picture, as a camera sees them at one moment. The result's z
/// is the distance along the camera's forward axis.
struct Projection {
  Matrix4 toCamera, toWorld;
  Vector2 middle;  ///< of the picture
  Vector2 scale;   ///< of the picture's units to the world's, in perspective at distance 1
  bool perspective = false;

  Vector3 Point(Vector3 world) const;
  /// The way back.
  Vector3 Unproject(Vector3 point) const;
  /// All of it in one step; only where there is no perspective.
  Matrix4 Placement() const;
};
