#pragma once

#include "engine/math/Rect.h"

class Camera;
class Transform;

namespace TransformUtils {

/// To the parent's place, without a rotation or scale of its own.
void ResetTransformToIdentity(Transform& transform);

/// The part of the screen that a widget covers, in pixels. Empty for what has no rectangle.
Rect CalculateScreenRect(const Transform& transform, const Camera& camera);
/// The same, however its canvas is shown.
Rect CalculateScreenRect(const Transform& transform);

}  // namespace TransformUtils
