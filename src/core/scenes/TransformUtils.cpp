#include "core/scenes/TransformUtils.h"

#include "engine/objects/RectTransform.h"
#include "engine/world/Bounds.h"
#include "engine/world/Camera.h"

void TransformUtils::ResetTransformToIdentity(Transform& transform) {
  transform.SetLocalPosition({});
  transform.SetLocalRotation({});
  transform.SetLocalScale({1, 1, 1});
}

Rect TransformUtils::CalculateScreenRect(const Transform& transform, const Camera& camera) {
  const RectTransform* rect = transform.AsRect();
  if (!rect) return {};
  std::array<Vector3, 4> corners = rect->WorldCorners();
  for (Vector3& corner : corners) corner = camera.WorldToScreen(corner);
  Bounds seen = Bounds::Around(corners);
  return Rect::Between(seen.min.XY(), seen.max.XY());
}
