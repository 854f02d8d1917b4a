#include "engine/world/Projection.h"

Vector3 Projection::Point(Vector3 world) const {
  Vector3 seen = toCamera.Point(world);
  // What lies in the camera's own plane is infinitely far aside. Any large number will do.
  float distance = !perspective ? 1 : seen.z != 0 ? seen.z : 1e-6f;
  return {middle + scale * seen.XY() / distance, seen.z};
}

Vector3 Projection::Unproject(Vector3 point) const {
  Vector2 aside = (point.XY() - middle) * Vector2{1 / scale.x, 1 / scale.y};
  return toWorld.Point({perspective ? aside * point.z : aside, point.z});
}

Matrix4 Projection::Placement() const {
  return Matrix4{{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, 1}, middle} * toCamera;
}
