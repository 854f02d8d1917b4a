#pragma once

#include "engine/math/Rect.h"

namespace RectExtensions {

/// All four corners of b lie in a, or any of them.
bool Contains(const Rect& a, const Rect& b);
bool ContainsPartial(const Rect& a, const Rect& b);

/// Where the way from a point in the rectangle to another leaves it; the other point if it doesn't.
Vector2 ProjectToEdge(const Rect& rect, Vector2 start, Vector2 end);

}  // namespace RectExtensions
