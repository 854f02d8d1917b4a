/*
 * Tests containment by looking at the four corners of the second rectangle, and shortens a way at
 * the four lines that bound a rectangle.
 */
#include "core/math/RectExtensions.h"

#include <algorithm>
#include <array>

namespace {

std::array<Vector2, 4> Corners(const Rect& r) {
  return {r.Min(), {r.Max().x, r.y}, {r.x, r.Max().y}, r.Max()};
}

/// The point where the way crosses a line on one axis; its end where it doesn't.
Vector2 CutAt(float line, Vector2 start, Vector2 end, float Vector2::*axis) {
  // A way parallel to the line divides by zero here; the infinity or NaN fails the test below, so
  // the end stays.
  float t = (line - start.*axis) / (end.*axis - start.*axis);
  return t > 0 && t < 1 ? Vector2::Lerp(start, end, t) : end;
}

}  // namespace

bool RectExtensions::Contains(const Rect& a, const Rect& b) {
  return std::ranges::all_of(Corners(b), [&](Vector2 corner) { return a.Contains(corner); });
}

bool RectExtensions::ContainsPartial(const Rect& a, const Rect& b) {
  return std::ranges::any_of(Corners(b), [&](Vector2 corner) { return a.Contains(corner); });
}

Vector2 RectExtensions::ProjectToEdge(const Rect& rect, Vector2 start, Vector2 end) {
  // Each cut starts from the end that the one before left. In a rectangle from 0 to 10, the way
  // from (5, 5) to (25, 15) meets x = 10 at t = 0.25, which gives (10, 7.5); the other three
  // change nothing.
  end = CutAt(rect.Min().x, start, end, &Vector2::x);
  end = CutAt(rect.Max().x, start, end, &Vector2::x);
  end = CutAt(rect.Min().y, start, end, &Vector2::y);
  return CutAt(rect.Max().y, start, end, &Vector2::y);
}
