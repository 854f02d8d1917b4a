/*
 * Turns the movement of all fingers into one drag of their mean. The first frame only records
 * where they are; the next one raises a touch and the first drag, and drags follow until the
 * fingers are gone or move apart, which raises a release. Listeners answer in the drag's fields,
 * from which Move decides whether to switch off the interface's input. Release switches it on
 * again.
 */
#include "ui/gestures/DragRecogniser.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/math/Rect.h"
#include "engine/platform/Clock.h"
#include "engine/world/Screen.h"
#include "ui/gestures/EventSystemModuleManager.h"
#include "ui/gestures/Gestures.h"
#include "ui/gestures/TapRecogniser.h"
#include "ui/gestures/TouchTargets.h"

namespace {

int Sign(float value, int otherwise) { return value > 0 ? 1 : value < 0 ? -1 : otherwise; }

/// A finger moves another way than the first, both across and upwards.
bool MoveApart(const std::vector<Touch>& touches) {
  // A finger at rest along an axis agrees there with the first: (3, 2) and (-1, 0) stay together,
  // (3, 2) and (-1, -4) are apart.
  int x = Sign(touches[0].movement.x, 0), y = Sign(touches[0].movement.y, 0);
  return std::any_of(touches.begin(), touches.end(), [&](const Touch& touch) {
    return Sign(touch.movement.x, x) != x && Sign(touch.movement.y, y) != y;
  });
}

Vector2 Mean(const std::vector<Touch>& touches, Vector2 Touch::*value) {
  Vector2 sum;
  for (const Touch& touch : touches) sum += touch.*value;
  return sum / float(touches.size());
}

Vector2 PartOfScreen(Vector2 pixels) {
  return {pixels.x / Screen::size.x, pixels.y / Screen::size.y};
}

}  // namespace

void DragRecogniser::Step(TouchTargets& targets, const TapRecogniser& taps) {
  const std::vector<Touch> touches = targets.Fingers();
  if (touches.empty() || MoveApart(touches)) {
    End(targets, targets.WereCancelled());
  } else if (std::exchange(following_, true)) {
    Move(touches, targets, taps);
  } else {
    start_ = Mean(touches, &Touch::position);
  }
}

void DragRecogniser::End(TouchTargets& targets, bool cancelled) {
  if (std::exchange(following_, false)) Release(targets, cancelled);
}

bool DragRecogniser::MayBeTap() const {
  return !dragging_ || travelled_.Length() < TapRecogniser::Reach();
}

void DragRecogniser::Move(const std::vector<Touch>& touches, TouchTargets& targets,
                          const TapRecogniser& taps) {
  const Vector2 movement = Mean(touches, &Touch::movement);
  const Vector2 position = Mean(touches, &Touch::position);
  // While the mean lies off the screen nothing is raised or measured, but the drag stays open.
  if (!Rect{0, 0, Screen::size.x, Screen::size.y}.Contains(position)) return;
  position_ = position;
  DragGesture drag{.offset = PartOfScreen(movement),
                   .start = start_,
                   .position = position,
                   .blocker = targets.DragTo(dragging_ ? position : start_),
                   .overInterface = targets.OverInterface(),
                   .first = !dragging_,
                   .carries = targets.IsCarrying()};
  // A frame without elapsed time would divide by zero, so it leaves no velocity.
  if (float seconds = Clock::RealDeltaTime(); seconds > 0) {
    velocities_[next_] = drag.offset / seconds;
    next_ = (next_ + 1) % velocities_.size();
  }
  if (drag.first) {
    const TouchGesture touch{drag.start, drag.blocker, drag.overInterface};
    Gestures::Raise(targets.Use3D() ? Gestures::Touches3D : Gestures::Touches, touch);
    dragging_ = true;
    travelled_ = {};
  }
  // Both ways add up: 10 pixels right and 10 back count as 20, so returning to the start doesn't
  // make it a tap again.
  travelled_ += {std::abs(movement.x), std::abs(movement.y)};
  Gestures::Raise(targets.Use3D() ? Gestures::Drags3D : Gestures::Drags, drag);
  if (drag.carries) targets.LetCarry(touches.front());
  // The listeners have set these by now. The interface keeps its input as long as the touch could
  // still end as a tap on a button.
  if ((drag.used || drag.carries) && !(MayBeTap() && taps.AllMayTap())) {
    EventSystemModuleManager::EnableInputModule(false);
  }
}

void DragRecogniser::Release(TouchTargets& targets, bool cancelled) {
  targets.EndDrag();
  EventSystemModuleManager::EnableInputModule(true);
  dragging_ = false;
  Vector2 sum = std::accumulate(velocities_.begin(), velocities_.end(), Vector2{});
  const ReleaseGesture release{sum / float(velocities_.size()), position_,
                               targets.LiftedOverInterface(), cancelled};
  Gestures::Raise(Gestures::Releases, release);
}
