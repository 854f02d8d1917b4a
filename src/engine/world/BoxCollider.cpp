/*
 * Finds the upright world box around a turned box, and the boxes that a ray meets, using each
 * one's own space and placement.
 */
#include "engine/world/BoxCollider.h"

#include <array>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/BoxEntry.h"

MEMBERS(BoxCollider, centre, size)

Bounds BoxCollider::WorldBounds() const {
  const Matrix4& toWorld = GetTransform().LocalToWorld();
  std::array<Vector3, 8> corners;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    // The bits of i choose the sides: 5 is 101 in binary and gives 0.5, -0.5, 0.5.
    Vector3 side{i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f};
    corners[i] = toWorld.Point(centre + size * side);
  }
  return Bounds::Around(corners);
}

std::vector<Handle<BoxCollider>> BoxCollider::Hit(const Ray& ray) {
  return NearestFirst(All(), [&](const BoxCollider& box) {
    Bounds own{box.centre - box.size / 2, box.centre + box.size / 2};
    return BoxEntry(own, box.GetTransform().LocalToWorld(), ray);
  });
}
