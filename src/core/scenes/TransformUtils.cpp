/*
 * Resets local transforms, and finds the screen rectangle of a widget. Both overloads share one
 * routine and differ only in how a world point becomes a screen point: through a given camera or
 * through the widget's canvas.
 */
#include "core/scenes/TransformUtils.h"

#include "engine/objects/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "engine/world/Bounds.h"
#include "engine/world/Camera.h"

void TransformUtils::ResetTransformToIdentity(Transform& transform) {
  transform.SetLocalPosition({});
  transform.SetLocalRotation({});
  transform.SetLocalScale({1, 1, 1});
}

namespace {

template <class ToScreen>
Rect RectOnScreen(const Transform& transform, const ToScreen& toScreen) {
  const RectTransform* rect = transform.AsRect();
  if (!rect) return {};
  std::array<Vector3, 4> corners = rect->WorldCorners();
  // All four corners are converted before the bounds are taken, since a turned widget may have its
  // extremes at any of them. Corners at (10, 20), (50, 30), (40, 60) and (0, 50) give a rectangle
  // from (0, 20) to (50, 60).
  for (Vector3& corner : corners) corner = toScreen(corner);
  const Bounds seen = Bounds::Around(corners);
  return Rect::Between(seen.min.XY(), seen.max.XY());
}

}  // namespace

Rect TransformUtils::CalculateScreenRect(const Transform& transform, const Camera& camera) {
  return RectOnScreen(transform, [&](Vector3 point) { return camera.WorldToScreen(point); });
}

Rect TransformUtils::CalculateScreenRect(const Transform& transform) {
  return RectOnScreen(
      transform, [&](Vector3 point) -> Vector3 { return Canvas::ScreenPoint(transform, point); });
}
