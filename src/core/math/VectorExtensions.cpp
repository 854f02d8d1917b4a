/*
 * Compares vectors by component, with a tolerance that grows with the values, and clears NaN out
 * of them.
 */
#include "core/math/VectorExtensions.h"

#include <algorithm>
#include <limits>

namespace {

bool Near(float a, float b) {
  // Keeps the tolerance above zero: two zeros would otherwise fail the strict comparison.
  constexpr float kLeast = 8 * std::numeric_limits<float>::denorm_min();
  return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), kLeast);
}

float OrZero(float value) { return std::isnan(value) ? 0 : value; }

}  // namespace

bool VectorExtensions::Approximately(Vector2 a, Vector2 b) {
  return Near(a.x, b.x) && Near(a.y, b.y);
}

Vector3 VectorExtensions::Validate(Vector3 vector) {
  return {OrZero(vector.x), OrZero(vector.y), OrZero(vector.z)};
}
