#pragma once

#include <algorithm>

#include "engine/language/Numbers.h"

namespace MathUtils {

/// Part of the way from a to b, of which both ends are exact; t stays within 0 and 1. Whole numbers
/// are rounded, halves to the even one.
template <class N>
N Lerp(N a, N b, float t) {
  if (t <= 0) return a;
  if (t >= 1) return b;
  if constexpr (std::is_integral_v<N>) {
    return RoundToInt<N>(double(a) + (double(b) - double(a)) * t);
  } else {
    return a + (b - a) * N(t);
  }
}

/// A way between two numbers that starts fast and ends slowly where the exponent is above 1.
struct FloatFromTo {
  float from = 0, to = 0, exponent = 1;

  float Evaluate(float t) const {
    return Lerp(from, to, 1 - std::pow(1 - std::clamp(t, 0.0f, 1.0f), exponent));
  }
};

}  // namespace MathUtils
