#pragma once

#include "ui/gestures/Gestures.h"

class TouchTargets;

/// Follows two fingers that move apart or together.
class PinchRecogniser {
 public:
  void Step(TouchTargets& targets);
  bool IsPinching() const { return pinching_; }

 private:
  bool pinching_ = false;
  float startDistance_ = 0;
  PinchGesture last_;
};
