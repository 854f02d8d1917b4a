/*
 * Plays steps against two clocks: the time that has passed, and the predicted time of the steps
 * that are complete. A step is entered once the first clock has reached the second, and is told
 * how late it is. CalculatePredictedDuration has to run before playing, since Advance adds up the
 * durations that it stores.
 */
#include "battle/replay/BattleAnimationStateMachine.h"

#include <ranges>
#include <utility>

#include "engine/language/Numbers.h"
#include "engine/platform/Application.h"

namespace {

/// Rounded up to whole frames, and one more, so that a step has always shown its end before the
/// next begins.
float WholeFrames(float seconds) {
  // At 30 frames a second a frame counts as 33 ms: 0.5 s becomes 528 ms, and with the extra frame
  // about 0.561 s. An exact multiple such as 495 ms also goes up to 528.
  if (seconds <= 0) return seconds;
  const int frame = 1000 / Application::targetFrameRate;
  const int milliseconds = ToInt(seconds * 1000);
  return float(milliseconds + frame - milliseconds % frame) / 1000 +
         1.0f / float(Application::targetFrameRate);
}

}  // namespace

void BattleAnimationStateMachine::Update(float seconds) {
  elapsed_ += seconds;
  // Those that join below have had their time.
  for (std::size_t i = 0, count = children_.size(); i < count; ++i) children_[i]->Update(seconds);
  while (next_ < BattleSteps.size() && Advance(*BattleSteps[next_], seconds)) ++next_;
}

bool BattleAnimationStateMachine::Advance(BattleStep& step, float seconds) {
  if (!step.HasStarted) {
    const float lag = elapsed_ - elapsedPredicted_;
    if (lag < 0) return false;
    step.HasStarted = true;
    step.State->Enter(lag);
    // The time of this update is already part of the lag, and would count twice.
    seconds = 0;
  }
  if (!step.State->Update(seconds)) return false;
  step.IsComplete = true;
  step.State->Apply();
  // The predicted time is added, not the time really taken, so that one slow step doesn't delay
  // all that follow.
  elapsedPredicted_ += step.PredictedDuration;
  return true;
}

void BattleAnimationStateMachine::SeekTo(float targetElapsed) {
  Reset();
  Update(targetElapsed);
}

void BattleAnimationStateMachine::Reset() {
  elapsed_ = elapsedPredicted_ = 0;
  next_ = 0;
  // Last first, so that each step is undone on top of what the earlier ones left. Both flags are
  // tested because JumpToEnd completes steps that never started.
  for (const auto& step : std::views::reverse(BattleSteps)) {
    if (!step->HasStarted && !step->IsComplete) continue;
    step->HasStarted = step->IsComplete = false;
    step->State->Revert();
  }
  for (const auto& child : std::exchange(children_, {})) child->Reset();
}

void BattleAnimationStateMachine::JumpToEnd() {
  for (const auto& step : BattleSteps) {
    // Steps that are complete were applied before and are skipped. Those not yet started are
    // applied without Enter.
    if (!std::exchange(step->IsComplete, true)) step->State->Apply();
  }
  next_ = BattleSteps.size();
}

bool BattleAnimationStateMachine::IsFinished() const {
  // Steps complete in order, so the last one speaks for all.
  return BattleSteps.empty() || BattleSteps.back()->IsComplete;
}

float BattleAnimationStateMachine::CalculatePredictedDuration(float absoluteStartTime) {
  float sum = 0;
  for (const auto& step : BattleSteps) {
    step->PredictedAbsoluteStartTime = absoluteStartTime + sum;
    step->PredictedDuration = step->State->CalculatePredictedDuration();
    // Steps behind an endless one never get their turn, so their times aren't worked out.
    if (step->PredictedDuration == BattlePresentationState::kEndless) {
      return BattlePresentationState::kEndless;
    }
    step->PredictedDuration = WholeFrames(step->PredictedDuration);
    sum += step->PredictedDuration;
  }
  return sum;
}

void BattleAnimationStateMachine::AddChild(const Ref<BattleAnimationStateMachine>& child,
                                           float elapsed) {
  // The child is brought up to its moment before it joins, and so enters the list already in step.
  child->SeekTo(elapsed);
  children_.push_back(child);
}
