/*
 * Steps of a battle replay that can be carried out, taken back and asked how long they will last.
 * Apply does the work and Revert undoes it, while Enter hands over the time that has already
 * elapsed. Some steps steer another machine, which they hold together with others; one steers an
 * earlier step instead.
 */
#pragma once

#include <functional>

#include "battle/replay/BattleAnimationStateMachine.h"
#include "engine/objects/SceneObject.h"

/// Starts a machine beside the one that has the step.
class AddBattleStateMachine : public BattlePresentationState {
 public:
  AddBattleStateMachine(BattleAnimationStateMachine& parent, Ref<BattleAnimationStateMachine> child)
      : parent_(parent), child_(std::move(child)) {}

  void Enter(float elapsed) override { elapsed_ = elapsed; }
  // Relies on Enter having come first. Without it the child would be added with 0, or with the
  // time of an earlier run.
  void Apply() override { parent_.AddChild(child_, elapsed_); }
  void Revert() override;
  float CalculatePredictedDuration() override;

 private:
  BattleAnimationStateMachine& parent_;
  const Ref<BattleAnimationStateMachine> child_;
  float elapsed_ = 0;
};

/// Ends a machine that runs beside this one: what it still had to do is done at once.
class EndBattleStateMachine : public BattlePresentationState {
 public:
  explicit EndBattleStateMachine(Ref<BattleAnimationStateMachine> child);

  void Apply() override { child_->JumpToEnd(); }
  void Revert() override { child_->Reset(); }
  float CalculatePredictedDuration() override;

 protected:
  /// Of the child, from its own beginning.
  float PredictChild();

  const Ref<BattleAnimationStateMachine> child_;
};

/// Waits until a machine that runs beside this one is done.
class WaitForBattleStateMachine : public EndBattleStateMachine {
 public:
  using EndBattleStateMachine::EndBattleStateMachine;

  // The seconds that pass here don't matter, only how far the child has come.
  bool Update(float) override { return child_->IsFinished(); }
  float CalculatePredictedDuration() override;
};

class WaitForTimeState : public BattlePresentationState {
 public:
  explicit WaitForTimeState(float duration) : duration_(duration) {}

  void Enter(float elapsed) override { elapsed_ = elapsed; }
  // The time handed to Enter counts too: with 0.5 of 2 seconds gone, the step is done once the
  // updates add up to 1.5.
  bool Update(float seconds) override { return (elapsed_ += seconds) >= duration_; }
  float CalculatePredictedDuration() override { return duration_; }

 private:
  const float duration_;
  float elapsed_ = 0;
};

class CustomActionState : public BattlePresentationState {
 public:
  // An action is required, since calling an empty std::function throws. The second one may be left
  // out, and then Revert does nothing.
  explicit CustomActionState(std::function<void()> apply, std::function<void()> revert = {})
      : apply_(std::move(apply)), revert_(std::move(revert)) {}

  void Apply() override { apply_(); }
  void Revert() override {
    if (revert_) revert_();
  }

 private:
  const std::function<void()> apply_, revert_;
};

/// Undoes an earlier step.
class NegateBattleStepState : public BattlePresentationState {
 public:
  // Holds only a reference to the state of the earlier step, so that state has to exist already
  // and must outlive this one.
  explicit NegateBattleStepState(const BattleStep& step) : negated_(*step.State) {
    negated_.ForgetParsedValue();
  }

  void Apply() override { negated_.Revert(); }
  void Revert() override { negated_.Apply(); }

 private:
  BattlePresentationState& negated_;
};

// Revert brings back what Apply found, not the opposite of active_: an object that was on before
// it was switched on stays on.
class SetGameObjectActiveState : public BattlePresentationState {
 public:
  SetGameObjectActiveState(Handle<SceneObject> target, bool active)
      : target_(std::move(target)), active_(active) {}

  void Apply() override;
  void Revert() override;

 private:
  const Handle<SceneObject> target_;
  const bool active_;
  bool wasActive_ = false;
};
