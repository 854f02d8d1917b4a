#pragma once

#include "engine/animation/Curve.h"

/// How near a camera shows things: a point on a curve, which pinches move. Afterwards it glides
/// back into the range that is allowed.
class CameraZoomControl {
 public:
  struct Range {
    float min = -1, max = 1;
  };
  Curve curve;  ///< the zoom at each point
  Range range;
  Range selectedRange;  ///< while something is selected
  float lerpBackTime = 0.5f, lerpBackExponent = 1;

  float GetZoom() const { return curve.At(point_); }
  /// That a pinch can reach.
  float GreatestZoom() const { return curve.At(curve.Duration()); }
  /// It glides back.
  bool IsZooming() const { return gliding_; }

  /// A pinch begins.
  void Reset();
  /// The ratio of the fingers' distance to that at its beginning.
  void Calculate(float ratio);
  /// It is over. The range is shifted by so many percent of its length.
  void CheckForThreshold(bool isSelected = false, float percentageCurveOffset = 0);
  /// Where it is on the curve, and the way to another place there.
  float Point() const { return point_; }
  void GlideTo(float point);
  void SetCurveToMin() { point_ = range.min; }
  void SetCurveToMax() { point_ = range.max; }
  void Update(float seconds);

 private:
  float point_ = 0, start_ = 0;
  bool gliding_ = false;
  float from_ = 0, to_ = 0, done_ = 0;
};
