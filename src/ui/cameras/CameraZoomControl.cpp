/*
 * Turns the ratio of a pinch into a point on a curve and later eases that point back into its
 * range. Reset has to come before Calculate, which measures from the point kept there;
 * CheckForThreshold then sets up the glide that Update carries out.
 */
#include "ui/cameras/CameraZoomControl.h"

#include <algorithm>
#include <cmath>

#include "core/math/MathUtils.h"

void CameraZoomControl::Reset() {
  start_ = point_;
  gliding_ = false;
}

void CameraZoomControl::Calculate(float ratio) {
  if (curve.keys.empty()) return;
  const float first = curve.keys.front().time, length = curve.Duration() - first;
  // From a start 4 past the first key, a ratio of 2 leads to 2 past it.
  const float point = first + std::clamp((start_ - first) / ratio, 0.0f, length);
  if (std::isfinite(point)) point_ = point;  // fingers may meet in one point
}

void CameraZoomControl::CheckForThreshold(bool isSelected, float percentageCurveOffset) {
  const float shift = isSelected ? (range.max - range.min) * percentageCurveOffset / 100 : 0;
  const Range& allowed = isSelected ? selectedRange : range;
  GlideTo(std::clamp(point_, allowed.min + shift, allowed.max + shift));
}

void CameraZoomControl::GlideTo(float point) {
  gliding_ = point != point_;
  from_ = point_;
  to_ = point;
  done_ = 0;
}

void CameraZoomControl::Update(float seconds) {
  if (!gliding_) return;
  // Looks at the step before, so the flag outlasts the glide by one update.
  gliding_ = done_ < 1;
  done_ = std::min(lerpBackTime > 0 ? done_ + seconds / lerpBackTime : 1, 1.0f);
  point_ = MathUtils::FloatFromTo{from_, to_, lerpBackExponent}.Evaluate(done_);
}
