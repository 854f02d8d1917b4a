#pragma once

#include <cstddef>

#include "engine/math/Vector2.h"

struct Touch;
class TouchTargets;

/// Finds swipes of the finger that moves most: one for each time that fingers go down.
class SwipeRecogniser {
 public:
  /// `reach` are the pixels that a swipe needs across and upwards.
  void Step(const TouchTargets& targets, Vector2 reach);

 private:
  enum class State { Idle, Following, Done };

  void Begin(const Touch& touch);
  bool Swiped(Vector2 path, Vector2 reach, Vector2 end, bool overInterface) const;

  State state_ = State::Idle;
  std::size_t touches_ = 0;
  int finger_ = 0;
  Vector2 start_, startMovement_;
  float age_ = 0;
};
