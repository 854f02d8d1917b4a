/*
 * Puts small timelines together from real states and checks what they do to plain values. Steps
 * are appended to a machine's BattleSteps, and a child machine is hung on a spawner step of its
 * parent so that both run side by side. Once a timeline is complete, its duration is predicted
 * before the first Update; then it is played frame by frame, sought, ended or reset. The last test
 * compares playing with seeking on random timelines.
 */
#include "battle/replay/BattleAnimationStateMachine.h"

#include <gmock/gmock.h>

#include <random>

#include "battle/replay/BindableStates.h"
#include "battle/replay/EffectStates.h"
#include "battle/replay/TimelineStates.h"
#include "support/EngineTest.h"

namespace {

using Machine = BattleAnimationStateMachine;

constexpr float kFrame = 1 / 30.f;

class BattleAnimationStateMachineTest : public EngineTest {
 protected:
  // Callers keep the returned reference while they add more: the step lives on the heap, so it
  // stays where it is when the vector grows.
  template <class State, class... Args>
  static BattleStep& Add(Machine& machine, Args&&... args) {
    machine.BattleSteps.push_back(
        std::make_unique<BattleStep>(std::make_unique<State>(std::forward<Args>(args)...)));
    return *machine.BattleSteps.back();
  }
  // The spawner step joins the parent at once, so the child starts at this place in the parent's
  // order even though its own steps are added later.
  static Ref<Machine> AddChild(Machine& machine) {
    const auto child = New<Machine>();
    child->Spawner = &Add<AddBattleStateMachine>(machine, machine, child);
    return child;
  }
  void Set(Machine& machine, Bindable<float>& cell, float value) {
    Add<SetBindableValueState<float>>(machine, parsed, cell, value);
  }
  // Rounds to the nearest whole number of frames: 0.5 s gives 15 updates. Without the added half,
  // a quotient just under 15 would lose a frame.
  static void Play(Machine& machine, float seconds) {
    for (int i = 0; i < int(seconds / kFrame + 0.5f); ++i) machine.Update(kFrame);
  }

  // Follows the values while a timeline is being built, so that a new step knows what the steps
  // before it will have left behind.
  ParsedValues parsed;
  Bindable<float> troops{100}, mood{1};
  // Declared last and therefore destroyed first, while the cells its steps refer to still exist.
  Machine root;
};

TEST_F(BattleAnimationStateMachineTest, StepsWaitForTheirPredictedTimeAndOthersRunBeside) {
  std::string seen;
  auto say = [&](Machine& machine, const char* what) {
    Add<CustomActionState>(machine, [&seen, what] { seen += what; });
  };
  say(root, "a");
  const Ref<Machine> beside = AddChild(root);
  Add<WaitForTimeState>(*beside, 1.0f);
  say(*beside, "c");
  // Runs beside the child's full second, so the prediction is near 1.09 s and not the sum of both
  // waits.
  Add<WaitForTimeState>(root, 0.5f);
  say(root, "b");
  Add<WaitForBattleStateMachine>(root, beside);
  say(root, "d");
  // Whole frames, and one more for each step that takes time.
  EXPECT_NEAR(root.CalculatePredictedDuration(0), 1.0563f + 0.0333f, 0.05f);

  // An update of no length still starts what is due at zero.
  root.Update(0);
  EXPECT_EQ(seen, "a");
  Play(root, 0.5f);
  EXPECT_EQ(seen, "a") << "it is done early, but the next is not due";
  Play(root, 0.1f);
  EXPECT_EQ(seen, "ab");
  Play(root, 0.6f);
  EXPECT_EQ(seen, "abcd");
  EXPECT_TRUE(root.IsFinished());
}

TEST_F(BattleAnimationStateMachineTest, StepsPutBackWhatWasThereBefore) {
  Set(root, troops, 60);
  BattleStep& hit = *root.BattleSteps.back();
  Set(root, troops, 20);
  BattleStep& second = *root.BattleSteps.back();
  // The cell goes from 100 to 60 to 20, and this takes the last change back, so the lerp added
  // below starts at 60.
  Add<NegateBattleStepState>(root, second);
  EXPECT_EQ(parsed.Of(troops), 60) << "who is built next finds what the undone step found";
  Add<WaitForTimeState>(root, 1.0f);
  Add<LerpBindableValueState>(root, parsed, troops, 0.0f, 1.0f);
  root.CalculatePredictedDuration(0);

  root.Update(0);
  EXPECT_EQ(*troops, 60);
  // Half a second into the lerp from 60 to 0, which begins after the wait of one second and its
  // extra frames: hence 30.
  root.SeekTo(1.5f + 0.0563f);
  EXPECT_NEAR(*troops, 30, 0.1f);
  root.JumpToEnd();
  EXPECT_EQ(*troops, 0);
  EXPECT_TRUE(hit.IsComplete);
  root.Reset();
  EXPECT_EQ(*troops, 100);
}

// A child that never ends by itself is ended in the very update that starts it.
TEST_F(BattleAnimationStateMachineTest, WhatEndsAtOnceDoesNotBeginAgain) {
  const Ref<Machine> beside = AddChild(root);
  Add<WaitForTimeState>(*beside, BattlePresentationState::kEndless);
  Set(*beside, mood, 5);
  // Ending the child still carries out the rest of its steps: mood becomes 5 although its step
  // stands behind an endless wait.
  Add<EndBattleStateMachine>(root, beside);
  EXPECT_EQ(root.CalculatePredictedDuration(0), 0);
  root.Update(0);
  Play(root, 1);
  EXPECT_TRUE(root.IsFinished());
  EXPECT_EQ(*mood, 5);
}

// Whatever a timeline is made of: a moment that is sought looks as if it had been played to.
TEST_F(BattleAnimationStateMachineTest, TheSoughtPictureIsThePlayedOne) {
  Transform& place = SceneObject::New("wolf").GetTransform();
  for (unsigned seed = 0; seed < 40; ++seed) {
    std::mt19937 random(seed);
    // A plain modulo keeps a seed's timeline the same everywhere; std::uniform_int_distribution
    // may differ between standard libraries.
    auto pick = [&](int count) { return int(random() % unsigned(count)); };
    ParsedValues values;
    Machine machine;
    // Adds two to seven steps. Times run from 0 to 1.9 s, so changes of no length occur too. At
    // depth 0 no child can be drawn, which ends the recursion.
    std::function<void(Machine&, int, Bindable<float>&)> fill = [&](Machine& into, int depth,
                                                                    Bindable<float>& cell) {
      for (int i = 0, count = 2 + pick(6); i < count; ++i) {
        const float value = float(pick(100)), time = float(pick(20)) / 10;
        switch (pick(depth > 0 ? 5 : 4)) {
          case 0:
            Add<WaitForTimeState>(into, time);
            break;
          case 1:
            Add<SetBindableValueState<float>>(into, values, cell, value);
            break;
          case 2:
            Add<LerpBindableValueState>(into, values, cell, value, time);
            break;
          case 3:
            // A child is filled with mood and so never moves the object: two machines that run
            // side by side must not write to the same thing.
            if (&cell != &troops) break;
            Add<MoveTargetToPositionState>(
                into, Vector3{}, Vector3{value, 1, 0}, place,
                MoveTargetToPositionState::Curves::All(Curve::Linear({0, 0}, {time, 1})),
                MoveTargetToPositionState::Space::Local);
            break;
          default:
            const Ref<Machine> child = AddChild(into);
            fill(*child, depth - 1, mood);
            Add<WaitForBattleStateMachine>(into, child);
        }
      }
    };
    fill(machine, 1, troops);
    const float duration = machine.CalculatePredictedDuration(0);
    auto picture = [&] { return std::tuple(*troops, *mood, place.LocalPosition().x); };
    const auto before = picture();
    for (float moment = 0; moment < duration + 0.1f; moment += 0.37f) {
      machine.Reset();
      ASSERT_EQ(picture(), before) << seed;
      machine.Update(0);
      Play(machine, moment);
      const auto [playedTroops, playedMood, playedPlace] = picture();
      // Seeks to the time really played, not to the moment asked for: 0.37 s becomes 11 frames,
      // which is 0.3667 s.
      machine.SeekTo(machine.GetElapsed());
      const auto [soughtTroops, soughtMood, soughtPlace] = picture();
      ASSERT_NEAR(soughtTroops, playedTroops, 0.01f) << seed << " at " << moment;
      ASSERT_NEAR(soughtMood, playedMood, 0.01f) << seed << " at " << moment;
      ASSERT_NEAR(soughtPlace, playedPlace, 0.01f) << seed << " at " << moment;
    }
    // The cells and the object outlive this machine, so they are put back for the next seed.
    machine.Reset();
  }
}

}  // namespace
