/*
 * Compares the distance between two fingers with the one they started at, and raises the start,
 * the steps and the end of a pinch from it.
 */
#include "ui/gestures/PinchRecogniser.h"

#include "engine/world/Screen.h"
#include "ui/gestures/TouchTargets.h"

void PinchRecogniser::Step(TouchTargets& targets) {
  const std::vector<Touch> touches = targets.Fingers();
  if (touches.size() != 2) {
    if (!std::exchange(pinching_, false)) return;
    // The end repeats the last ratio and centre, since there are no longer two fingers to measure.
    last_.overInterface = targets.OverInterface();
    return Gestures::Raise<const PinchGesture>(Gestures::PinchEnds, last_);
  }
  const Touch &one = touches[0], &other = touches[1];
  if (one.phase != Touch::Phase::Moved && other.phase != Touch::Phase::Moved) return;
  Vector2 centre = (one.position + other.position) * 0.5f;
  if (targets.BlockerAt(centre)) return;

  float distance = (one.position - other.position).Length();
  last_ = {1, {centre.x / Screen::size.x, centre.y / Screen::size.y}, targets.OverInterface()};
  if (!std::exchange(pinching_, true)) {
    startDistance_ = distance;
    Gestures::Raise<const PinchGesture>(Gestures::PinchStarts, last_);
  }
  // Fingers that start on one point have no distance to compare with until they part.
  if (startDistance_ == 0) startDistance_ = distance;
  // Started 200 pixels apart and now 300, the ratio is 1.5.
  if (startDistance_ > 0) last_.ratio = distance / startDistance_;
  Gestures::Raise<const PinchGesture>(Gestures::Pinches, last_);
}
