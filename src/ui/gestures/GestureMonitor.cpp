/*
 * Runs the recognisers once per frame over one shared TouchTargets, and tells buttons whether the
 * touch may still be a tap. Swipes are stepped even while `recognising` is off; beyond that, such
 * a frame only forgets the taps and cancels a drag in progress.
 */
#include "ui/gestures/GestureMonitor.h"

#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "engine/world/Screen.h"
#include "ui/gestures/Millimetres.h"

MEMBERS(GestureMonitor, holdSeconds, swipeMillimetres, recognising)

void GestureMonitor::Use3DRays(Handle<Camera> camera) { targets_.camera3D = camera; }

bool GestureMonitor::TapValid() {
  // What was found before it was switched off must not disable the buttons.
  if (!Instance || !Instance->recognising) return true;
  return Instance->taps_.AllMayTap() && Instance->drags_.MayBeTap() &&
         !Instance->pinches_.IsPinching();
}

void GestureMonitor::Walk(const DragGesture& drag, float stepSize,
                          const Callback<void(const DragGesture&)>& visit) {
  DragGesture step = drag;
  step.offset = drag.offset.Normalised() * stepSize;
  // Rounded up: an offset of 0.05 in steps of 0.02 gives three visits, and no movement gives none.
  // `stepSize` must be above 0.
  int steps = ToInt(std::ceil(drag.offset.Length() / stepSize));
  for (int i = 1; i <= steps; ++i) {
    if (i < steps) step.position += step.offset * Screen::size;
    step.blocker = Instance->targets_.DragTo(step.position);
    Guarded([] { return std::string("The way of a drag"); }, [&] { visit(step); });
  }
}

void GestureMonitor::OnLateUpdate() {
  targets_.BeginFrame();
  swipes_.Step(targets_, {Millimetres(swipeMillimetres.x), Millimetres(swipeMillimetres.y)});
  if (!recognising) {
    taps_.Forget();
    return drags_.End(targets_, /*cancelled=*/true);
  }
  taps_.Step(targets_, holdSeconds);
  pinches_.Step(targets_);
  // After the taps, because it asks them whether the fingers may still tap.
  drags_.Step(targets_, taps_);
  targets_.EndFrame();
}
