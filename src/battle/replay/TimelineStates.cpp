/*
 * Predicts how long the steps that deal with a second machine will last, and undoes what steps
 * have changed. Adding or ending a machine takes no time of its own; waiting for one takes what is
 * left of it.
 */
#include "battle/replay/TimelineStates.h"

#include <algorithm>

void AddBattleStateMachine::Revert() {
  child_->Reset();
  parent_.RemoveChild(child_);
}

float AddBattleStateMachine::CalculatePredictedDuration() {
  if (!child_->DurationConsumed) {
    child_->CalculatePredictedDuration(child_->Spawner->PredictedAbsoluteStartTime);
  }
  return 0;
}

EndBattleStateMachine::EndBattleStateMachine(Ref<BattleAnimationStateMachine> child)
    : child_(std::move(child)) {
  // Tells AddBattleStateMachine to leave the prediction of this child to PredictChild.
  child_->DurationConsumed = true;
}

float EndBattleStateMachine::PredictChild() {
  return child_->CalculatePredictedDuration(child_->Spawner->PredictedAbsoluteStartTime);
}

float EndBattleStateMachine::CalculatePredictedDuration() {
  PredictChild();
  return 0;
}

float WaitForBattleStateMachine::CalculatePredictedDuration() {
  const float duration = PredictChild();
  if (duration == kEndless) return kEndless;
  const float since =
      Parent->PredictedAbsoluteStartTime - child_->Spawner->PredictedAbsoluteStartTime;
  // A child that starts at 2 and lasts 5, waited for from 4 on, gives 5 - 2 = 3. One that is over
  // by then gives 0 instead of a negative time.
  return std::max(0.0f, duration - since);
}

void SetGameObjectActiveState::Apply() {
  if (!target_) return;
  wasActive_ = target_->ActiveSelf();
  target_->SetActive(active_);
}

void SetGameObjectActiveState::Revert() {
  if (target_) target_->SetActive(wasActive_);
}
