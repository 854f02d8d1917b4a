#pragma once

#include <limits>
#include <memory>

struct BattleStep;

/// A piece of what a replay shows: somebody strikes, a banner passes, a number changes. Since the
/// player may jump to any moment,
/// - `Apply` alone leaves everything as if the step had played to its end;
/// - `Revert` puts back what was there before it, when all later steps have been reverted;
/// - `Enter` may begin anywhere in it, also beyond its end.
/// What a step shows follows from the time that it is told, never from the frame's.
class BattlePresentationState {
 public:
  static constexpr float kEndless = std::numeric_limits<float>::max();

  virtual ~BattlePresentationState() = default;

  /// `elapsed` is what has passed since the step was due.
  virtual void Enter(float /*elapsed*/) {}
  /// Goes on by that time, and tells whether the step is complete.
  virtual bool Update(float /*seconds*/) { return true; }
  virtual void Apply() {}
  virtual void Revert() {}
  /// In seconds; kEndless for what never ends. Steps are asked in their order, once.
  virtual float CalculatePredictedDuration() { return 0; }
  /// Another step, later in the timeline, undoes this one: whoever is built after it finds the
  /// values that were there before.
  virtual void ForgetParsedValue() {}

  BattleStep* Parent = nullptr;
};

/// An entry of a replay's timeline. Times are seconds of the timeline.
struct BattleStep {
  explicit BattleStep(std::unique_ptr<BattlePresentationState> state) : State(std::move(state)) {
    State->Parent = this;
  }

  const std::unique_ptr<BattlePresentationState> State;
  bool HasStarted = false;
  bool IsComplete = false;  // and applied
  float PredictedAbsoluteStartTime = 0;
  float PredictedDuration = 0;  // in whole frames

  float PredictedAbsoluteEndTime() const { return PredictedAbsoluteStartTime + PredictedDuration; }
};
