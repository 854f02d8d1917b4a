/*
 * Builds rotations from angles in degrees, and EulerAngles takes apart the product that Euler
 * forms.
 */
#include "engine/math/Quaternion.h"

#include <algorithm>
#include <numbers>

namespace {
constexpr float kDegree = std::numbers::pi_v<float> / 180;
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
  // A quaternion holds half the angle: 90 degrees about y gives y and w of about 0.707.
  Vector3 u = axis.Normalised() * std::sin(degrees * kDegree / 2);
  return {u.x, u.y, u.z, std::cos(degrees * kDegree / 2)};
}

Quaternion Quaternion::Euler(Vector3 degrees) {
  return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) *
         AngleAxis(degrees.z, {0, 0, 1});
}

Vector3 Quaternion::EulerAngles() const {
  auto positive = [](float radians) {
    float degrees = radians / kDegree;
    // A tiny negative left by rounding stays near 0 instead of jumping to almost 360.
    return degrees < -1e-4f ? degrees + 360 : degrees;
  };
  // Rounding can push the sine past 1, where asin gives not-a-number.
  float sinX = std::clamp(2 * (w * x - y * z), -1.0f, 1.0f);
  if (std::abs(sinX) > 0.99999f) {  // looking straight up or down: only y - z or y + z is known
    return {positive(std::asin(sinX)),
            positive(std::atan2(2 * (w * y - x * z), 1 - 2 * (y * y + z * z))), 0};
  }
  return {positive(std::asin(sinX)),
          positive(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y))),
          positive(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}
