/*
 * Counts the time since a dragged object first came to rest here and fires onCovered after each
 * full `coverTime`, until the object leaves.
 */
#include "ui/gestures/InputCoverHandler.h"

#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"

MEMBERS(InputCoverHandler, coverTime, staticDelta, onCovered, onExit)

void InputCoverHandler::OnEnable() {
  Leave();
  Listen(Covered, &InputCoverHandler::Cover);
  Listen(Left, &InputCoverHandler::Leave);
}

void InputCoverHandler::OnUpdate() {
  if (!covered_) return;
  seconds_ += Clock::TouchDeltaTime();
  if (seconds_ < coverTime) return;
  seconds_ = 0;
  onCovered();
}

void InputCoverHandler::Cover(SceneObject&, Vector2 movement) {
  // One frame of rest is enough: later movement doesn't stop the count.
  covered_ |= movement.Length() <= staticDelta;
}

void InputCoverHandler::Leave() {
  covered_ = false;
  seconds_ = 0;
  onExit();
}
