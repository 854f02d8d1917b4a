/*
 * Takes the ray into the box's own space and narrows the stretch of it that lies between the
 * sides, one axis after another.
 */
#include "engine/world/BoxEntry.h"

#include <limits>

std::optional<float> BoxEntry(const Bounds& box, const Matrix4& placement, const Ray& ray) {
  Matrix4 toBox = placement.Inverse();
  if (toBox.right == Vector3{} && toBox.up == Vector3{}) return {};  // squeezed flat
  // The direction keeps its changed length, so that distances still count along the ray in the
  // world.
  Vector3 origin = toBox.Point(ray.origin), direction = toBox.Direction(ray.direction);
  float enters = 0, leaves = std::numeric_limits<float>::infinity();
  for (float Vector3::*axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
    float from = box.min.*axis - origin.*axis, to = box.max.*axis - origin.*axis;
    float speed = direction.*axis;
    if (speed == 0) {
      if (!(from <= 0 && to >= 0)) return {};
      continue;
    }
    // Sides 2 and 4 away at speed 2 give 1 and 2; a negative speed swaps their order.
    auto [first, last] = std::minmax({from / speed, to / speed});
    enters = std::max(enters, first);
    leaves = std::min(leaves, last);
  }
  if (enters > leaves) return {};
  return enters;
}
