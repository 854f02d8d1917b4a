/*
 * Follows the finger that moves most and raises one swipe when its path exceeds the reach. Idle
 * leads to Following once a finger is down, and a swipe or the timeout to Done; lifting a finger
 * leads from Done back to Idle.
 */
#include "ui/gestures/SwipeRecogniser.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Clock.h"
#include "ui/gestures/Gestures.h"
#include "ui/gestures/TouchTargets.h"

namespace {

constexpr float kTimeout = 2;  // seconds after which a finger is no longer swiping

const Touch& Fastest(const std::vector<Touch>& touches) {
  return *std::max_element(touches.begin(), touches.end(), [](const Touch& a, const Touch& b) {
    return a.movement.LengthSquared() < b.movement.LengthSquared();
  });
}

}  // namespace

void SwipeRecogniser::Step(const TouchTargets& targets, Vector2 reach) {
  const std::vector<Touch> touches = targets.Fingers();
  std::size_t before = std::exchange(touches_, touches.size());
  if (touches.empty()) {
    state_ = State::Idle;
    return;
  }
  const Touch& touch = Fastest(touches);
  if (state_ == State::Idle || touch.finger != finger_) Begin(touch);
  // One more finger or one less gives the swipe its full time again.
  if (touches_ != before) age_ = 0;
  if (state_ == State::Done) {
    if (touches_ < before) state_ = State::Idle;
    return;
  }
  age_ += Clock::TouchDeltaTime();
  // The movement of the first frame came before start_ was noted, so it is added: 5 pixels then
  // and 30 since make a path of 35.
  bool swiped = Swiped(touch.position - start_ + startMovement_, reach, touch.position,
                       targets.OverInterface());
  state_ = swiped || age_ > kTimeout ? State::Done : State::Following;
}

void SwipeRecogniser::Begin(const Touch& touch) {
  finger_ = touch.finger;
  start_ = touch.position;
  startMovement_ = touch.movement;
  age_ = 0;
}

bool SwipeRecogniser::Swiped(Vector2 path, Vector2 reach, Vector2 end, bool overInterface) const {
  // The longer axis decides: {30, -40} is upright, so 40 must exceed reach.y, and the negative
  // sign means Down.
  bool across = std::abs(path.x) >= std::abs(path.y);
  if (across ? std::abs(path.x) <= reach.x : std::abs(path.y) <= reach.y) return false;
  SwipeDirection direction = across ? path.x > 0 ? SwipeDirection::Right : SwipeDirection::Left
                             : path.y > 0 ? SwipeDirection::Up
                                          : SwipeDirection::Down;
  const SwipeGesture swipe{direction, start_, end, overInterface};
  Gestures::Raise(Gestures::Swipes, swipe);
  return true;
}
