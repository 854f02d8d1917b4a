#pragma once

#include <vector>

#include "battle/replay/BattleStep.h"
#include "engine/values/Ref.h"

/// Plays steps one after another, and beside them other machines that its steps have started. A
/// step begins when all before it were predicted to be over: those that are done early make the
/// next one wait, and after one that took longer the next catches up.
///
/// To seek a moment is to play to it in one go, so the picture is the same either way.
class BattleAnimationStateMachine {
 public:
  std::vector<std::unique_ptr<BattleStep>> BattleSteps;
  /// The step that starts this machine beside another one; none for the outermost.
  BattleStep* Spawner = nullptr;

  void Update(float seconds);
  void SeekTo(float targetElapsed);
  /// Back to the beginning, with everything as it was before the first step.
  void Reset();
  /// Applies all that is still to come.
  void JumpToEnd();

  bool IsFinished() const;
  float GetElapsed() const { return elapsed_; }

  /// Works out when each step begins and how long it takes, and answers with the time that all take
  /// together: BattlePresentationState::kEndless where one never ends.
  float CalculatePredictedDuration(float absoluteStartTime);
  /// Whether a step that waits for this machine, or ends it, works out its times. Otherwise the one
  /// that starts it does.
  bool DurationConsumed = false;

  /// Lets another machine run beside this one, from that moment of it on.
  void AddChild(const Ref<BattleAnimationStateMachine>& child, float elapsed);
  void RemoveChild(const Ref<BattleAnimationStateMachine>& child) { std::erase(children_, child); }

 private:
  /// Whether the next step may have its turn.
  bool Advance(BattleStep& step, float seconds);

  std::size_t next_ = 0;  // the first step that is not complete
  std::vector<Ref<BattleAnimationStateMachine>> children_;
  float elapsed_ = 0;
  float elapsedPredicted_ = 0;  // by all steps that are complete
};
