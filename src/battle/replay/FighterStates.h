#pragma once

#include <array>

#include "battle/field/BattleGridSlot.h"
#include "battle/replay/BattleStep.h"

/// Shows or hides a fighter, and what is told about it.
class SetAnimationVisibilityState : public BattlePresentationState {
 public:
  SetAnimationVisibilityState(const BattleGridSlot& slot, bool visible, bool hudVisible);

  void Apply() override;
  void Revert() override;

 private:
  struct Shown {
    Handle<SceneObject> object;
    bool isVisible, wasVisible;
  };
  std::array<Shown, 3> shown_;
};

/// Lifts all of a fighter above the darkness that lies over the field, or puts it back.
class RaiseFighterState : public BattlePresentationState {
 public:
  RaiseFighterState(const BattleGridSlot& slot, bool isRaised)
      : fighter_(slot.AnimationRoot), step_(isRaised ? kStep : -kStep) {}

  void Apply() override { Raise(step_); }
  void Revert() override { Raise(-step_); }

 private:
  static constexpr int kStep = 20;
  void Raise(int step);

  const Handle<SceneObject> fighter_;
  const int step_;
};
