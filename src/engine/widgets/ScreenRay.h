#pragma once

#include <optional>

#include "engine/objects/RectTransform.h"
#include "engine/world/Ray.h"

class Camera;

/// What lies under a point of the screen, as a camera sees it. Without a camera, rectangles lie on
/// the screen itself.
class ScreenRay {
 public:
  ScreenRay(Vector2 screenPoint, const Camera* camera);
  /// As the player sees that widget.
  ScreenRay(Vector2 screenPoint, const Component& widget);

  /// Where it meets the plane of a rectangle, in the rectangle's own space. Nothing where the plane
  /// is seen from its edge or lies behind the eye.
  std::optional<Vector2> On(const RectTransform& rect) const;
  bool Hits(const RectTransform& rect) const;
  /// The same as parts of the rectangle's size, from its lower left.
  std::optional<Vector2> Across(const RectTransform& rect) const;

 private:
  Ray ray_;
  bool seesBehind_;
};
