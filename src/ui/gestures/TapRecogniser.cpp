/*
 * Follows fingers from touch to lift and raises a tap or a hold for those that stay in place. Step
 * first takes all of fingers_ for lifted, and Follow clears that mark for those still down; what
 * keeps it has gone and may have tapped.
 */
#include "ui/gestures/TapRecogniser.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "ui/gestures/Gestures.h"
#include "ui/gestures/Millimetres.h"
#include "ui/gestures/TouchTargets.h"

namespace {

constexpr std::size_t kMostFingers = 5;

}  // namespace

// At 160 dpi this is 3.6 * 160 / 25.4, about 22.7 pixels.
float TapRecogniser::Reach() { return Millimetres(3.6f); }

bool TapRecogniser::AllMayTap() const {
  return std::all_of(fingers_.begin(), fingers_.end(), [](const Finger& f) { return f.mayTap; });
}

void TapRecogniser::Step(TouchTargets& targets, float holdSeconds) {
  for (Finger& finger : fingers_) finger.lifted = true;
  for (const Touch& touch : Input::Touches()) Follow(touch, targets, holdSeconds);

  auto tapped = std::find_if(fingers_.begin(), fingers_.end(),
                             [](const Finger& f) { return f.lifted && f.mayTap; });
  // Of fingers that are lifted together, one taps.
  std::optional<Finger> tap;
  // Copied before the erasing below makes the iterator invalid.
  if (tapped != fingers_.end()) tap = *tapped;
  std::erase_if(fingers_, [](const Finger& finger) { return finger.lifted; });
  if (!tap) return;
  const TouchGesture gesture{tap->down, tap->blocker, targets.LiftedOverInterface()};
  Gestures::Raise(targets.Use3D() ? Gestures::Taps3D : Gestures::Taps, gesture);
}

void TapRecogniser::Follow(const Touch& touch, TouchTargets& targets, float holdSeconds) {
  auto finger = std::find_if(fingers_.begin(), fingers_.end(),
                             [&](const Finger& f) { return f.id == touch.finger; });
  if (finger == fingers_.end()) {
    // A sixth finger waits until one of the five has been lifted, and then begins where it is.
    if (touch.Over() || fingers_.size() == kMostFingers) return;
    fingers_.push_back({touch.finger, touch.position, targets.BlockerAt(touch.position)});
    return;
  }
  // A call or another program took the screen: the player did not tap.
  if (touch.phase == Touch::Phase::Cancelled) finger->mayTap = false;
  if (touch.Over()) return;

  finger->lifted = false;
  finger->seconds += Clock::TouchDeltaTime();
  if (!finger->mayTap) return;
  // Asked again at the point of touch, as what lies there may have changed.
  finger->blocker = targets.BlockerAt(finger->down);
  bool held = finger->seconds > holdSeconds;
  // Once false it stays so: the early return above then keeps a hold from being raised twice.
  finger->mayTap = !held && (touch.position - finger->down).Length() <= Reach();
  if (!held) return;
  const TouchGesture hold{finger->down, finger->blocker, targets.OverInterface()};
  Gestures::Raise(targets.Use3D() ? Gestures::Holds3D : Gestures::Holds, hold);
}
