/*
 * Tests rectangles against a ray in the plane of x and y, by flattening each placement and passing
 * it to the test for boxes. An area that was set goes before the widget's rectangle, and a unit
 * square around the origin comes last.
 */
#include "engine/world/BoxCollider2D.h"

#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/BoxEntry.h"

MEMBERS(BoxCollider2D, area)

Rect BoxCollider2D::Area() const {
  if (area) return *area;
  auto* widget = dynamic_cast<const RectTransform*>(&GetTransform());
  return widget ? widget->LocalRect() : Rect{-0.5f, -0.5f, 1, 1};
}

std::vector<Handle<BoxCollider2D>> BoxCollider2D::Hit(Vector2 origin, Vector2 direction) {
  // A camera that looks straight at the flat interface gives next to no direction.
  Ray ray{origin, direction.Normalised()};
  return NearestFirst(All(), [&](const BoxCollider2D& box) {
    Rect own = box.Area();
    Matrix4 flat = box.GetTransform().LocalToWorld();
    flat.right.z = flat.up.z = flat.origin.z = 0;
    // Gives the flattened matrix a depth again, as it would have no inverse otherwise.
    flat.forward = {0, 0, 1};
    return BoxEntry({own.Min(), own.Max()}, flat, ray);
  });
}
