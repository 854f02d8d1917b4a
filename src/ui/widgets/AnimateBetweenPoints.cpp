/*
 * Runs one endless task that places the object along a line, as far as the curve says for the
 * present time. SetAnimationPoints works with fixed local positions, UseReferencedTransforms with
 * the world positions of two objects. Both stop the running task first, so that two loops never
 * move the object in turn.
 */
#include "ui/widgets/AnimateBetweenPoints.h"

#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/Slider.h"

MEMBERS(AnimateBetweenPoints, animationCurve, animationSpeed, dragFrom, dragTo,
        UseReferencedTransforms)

void AnimateBetweenPoints::SetAnimationPoints(Vector3 start, Vector3 end, Handle<Slider> slider) {
  start_ = start;
  end_ = end;
  slider_ = slider;
  hasPoints_ = true;
  MoveBetweenPoints();
}

void AnimateBetweenPoints::UseReferencedTransforms() {
  StopAllTasks();
  StartTask(Move({this, [this](float part) {
                    // Both ends are read anew each frame; while one is missing, the object stays
                    // where it is.
                    if (!dragFrom || !dragTo) return;
                    GetTransform().SetPosition(Vector3::Lerp(dragFrom->GetTransform().Position(),
                                                             dragTo->GetTransform().Position(),
                                                             part));
                  }}));
}

void AnimateBetweenPoints::SetDragPositions(Vector3 from, Vector3 to) {
  dragFrom->GetTransform().SetPosition(from);
  dragTo->GetTransform().SetPosition(to);
}

void AnimateBetweenPoints::OnEnable() {
  // Only SetAnimationPoints gives points to begin again with.
  if (!hasPoints_) return;
  if (slider_) slider_->value = 0;
  MoveBetweenPoints();
}

void AnimateBetweenPoints::MoveBetweenPoints() {
  StopAllTasks();
  StartTask(Move({this, [this](float part) {
                    GetTransform().SetLocalPosition(Vector3::Lerp(start_, end_, part));
                  }}));
}

Task AnimateBetweenPoints::Move(Callback<void(float)> place) {
  const float length = animationCurve.Duration();
  for (float time = 0;; time += Clock::DeltaTime() * animationSpeed) {
    // Past its end the curve starts over at 0 without running backwards, so the object jumps back
    // to the start.
    if (time >= length) time = 0;
    place(std::clamp(animationCurve.At(time), 0.0f, 1.0f));
    co_await NextFrame();
  }
}
