#pragma once

#include <array>
#include <vector>

#include "engine/math/Vector2.h"

struct Touch;
class TapRecogniser;
class TouchTargets;

/// Follows fingers that move together. While they drag something, the interface hears nothing.
class DragRecogniser {
 public:
  void Step(TouchTargets& targets, const TapRecogniser& taps);
  /// Whatever the fingers do.
  void End(TouchTargets& targets, bool cancelled);

  /// The drag is still short enough for a tap, or there is none.
  bool MayBeTap() const;

 private:
  void Move(const std::vector<Touch>& touches, TouchTargets& targets, const TapRecogniser& taps);
  void Release(TouchTargets& targets, bool cancelled);

  bool following_ = false;  // fingers are down
  bool dragging_ = false;   // and have been for more than a frame
  Vector2 start_, position_;
  Vector2 travelled_;  // pixels across and upwards, back and forth
  /// Of the latest steps, in parts of the screen per second. They outlast the drag: a short one is
  /// released with what came before.
  std::array<Vector2, 5> velocities_;
  std::size_t next_ = 0;
};
