#pragma once

#include <vector>

#include "engine/math/Vector2.h"
#include "engine/objects/SceneObject.h"

struct Touch;
class TouchTargets;

/// Tells taps and holds from all else that fingers do.
class TapRecogniser {
 public:
  /// One frame. Longer than `holdSeconds`, a touch is a hold.
  void Step(TouchTargets& targets, float holdSeconds);

  /// What fingers do now comes to nothing.
  void Forget() { fingers_.clear(); }

  /// No finger that is down has moved or been held.
  bool AllMayTap() const;
  /// So many pixels a finger may move and still tap.
  static float Reach();

 private:
  struct Finger {
    int id = 0;
    Vector2 down;
    Handle<SceneObject> blocker;
    float seconds = 0;
    bool mayTap = true;
    bool lifted = false;
  };

  void Follow(const Touch& touch, TouchTargets& targets, float holdSeconds);

  std::vector<Finger> fingers_;
};
