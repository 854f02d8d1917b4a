/*
 * Turns a point on the screen into a ray and finds where it meets a widget's plane, in the
 * widget's own coordinates. On does this work, and Hits and Across compare its result with the
 * rectangle. Without a camera the ray starts at the screen point itself and runs along z.
 */
#include "engine/widgets/ScreenRay.h"

#include "engine/widgets/Canvas.h"
#include "engine/world/Camera.h"

namespace {

const Camera* CameraOf(const Component& widget) {
  const Canvas* canvas = Canvas::RootOf(widget);
  return canvas ? canvas->camera->get() : nullptr;
}

}  // namespace

ScreenRay::ScreenRay(Vector2 screenPoint, const Camera* camera)
    : ray_(camera ? camera->ScreenRay(screenPoint) : Ray{screenPoint, {0, 0, 1}}),
      seesBehind_(!camera || camera->orthographic) {}

ScreenRay::ScreenRay(Vector2 screenPoint, const Component& widget)
    : ScreenRay(screenPoint, CameraOf(widget)) {}

std::optional<Vector2> ScreenRay::On(const RectTransform& rect) const {
  const Matrix4& world = rect.LocalToWorld();
  Vector3 normal = Vector3::Cross(world.right, world.up);
  float approach = Vector3::Dot(normal, ray_.direction);
  // The ray runs parallel to the plane. Otherwise the normal's length cancels out in the division,
  // so it need not be 1.
  if (approach == 0) return {};
  float distance = Vector3::Dot(normal, world.origin - ray_.origin) / approach;
  if (distance < 0 && !seesBehind_) return {};
  return world.Inverse().Point(ray_.At(distance)).XY();
}

bool ScreenRay::Hits(const RectTransform& rect) const {
  std::optional<Vector2> point = On(rect);
  return point && rect.LocalRect().Contains(*point);
}

std::optional<Vector2> ScreenRay::Across(const RectTransform& rect) const {
  std::optional<Vector2> point = On(rect);
  Rect area = rect.LocalRect();
  if (!point || area.width <= 0 || area.height <= 0) return {};
  // Not limited to 0 to 1: a point beside the rectangle gives values outside that range.
  return Vector2{(point->x - area.x) / area.width, (point->y - area.y) / area.height};
}
