/*
 * Plays a battle timeline over a figure with an animator, a skeleton and a particle system, and
 * compares what playing frame by frame gives with what a seek to the same moment gives. The
 * fixture writes its own small assets, hangs the components on two scene objects and gathers the
 * events of the skeleton in one string. The tests append steps, ask for the predicted duration
 * before they seek, and then read the components themselves, so that an effect counts by what it
 * leaves on the scene.
 */
#include "battle/replay/EffectStates.h"

#include "battle/replay/BattleAnimationStateMachine.h"
#include "engine/animation/Animator.h"
#include "engine/animation/SkeletalAnimation.h"
#include "engine/content/Assets.h"
#include "engine/particles/ParticleSystem.h"
#include "support/EngineTest.h"

namespace {

/// A wolf that jumps, strikes and throws sparks, all by steps of a timeline.
class EffectStatesTest : public EngineTest {
 protected:
  EffectStatesTest() {
    WriteContent("pictures/wolf.svg",
                 R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20"></svg>)");
    WriteContent("skeletons/wolf.json", R"({"picture": "wolf",
      "parts": [{"name": "body", "area": [0, 0, 20, 10]}],
      "animations": {
        "idle": {"length": 2},
        "strike": {"length": 0.8, "events": [{"at": 0.4, "name": "bite"}]}}})");
    WriteContent("animations/fighter.json", R"({"states": {
      "stand": {},
      "jump": {"tracks": {"position": [[0, [0, 0, 0]], [0.5, [0, 4, 0]]]}},
      "sway": {"loops": true, "tracks": {"position": [[0, [0, 0, 0]], [1, [2, 0, 0]]]}}}})");
    animator = &fighter.Add<Animator>();
    animator->controller = Assets::Find<AnimatorController>("fighter");
    wolf = &fighter.Add<SkeletalAnimation>();
    wolf->animation = "idle";
    wolf->skeleton = Assets::Find<Skeleton>("wolf");
    // Names are appended without a gap, so a bite told twice would read "bitebite" and fail the
    // final comparison.
    wolf->Happened += {kNoOwner, [this](const std::string& event) { heard += event; }};
    sparks = &SceneObject::New("sparks").Add<ParticleSystem>();
    sparks->startLifetime = 0.3f;
    // The sparks begin switched off: their step has to wake them, and Reset has to bring this
    // state back.
    sparks->Object().SetActive(false);
  }

  template <class State, class... Args>
  void Add(Args&&... args) {
    timeline.BattleSteps.push_back(
        std::make_unique<BattleStep>(std::make_unique<State>(std::forward<Args>(args)...)));
  }
  SceneObject& fighter = SceneObject::New("fighter");
  Animator* animator;
  SkeletalAnimation* wolf;
  ParticleSystem* sparks;
  std::string heard;
  BattleAnimationStateMachine timeline;
};

TEST_F(EffectStatesTest, EffectsAreSoughtAsTheyArePlayed) {
  Add<PlayAnimatorState>(fighter, "jump");
  Add<PlaySkeletalAnimationState>(fighter, "strike");
  Add<EmitParticleState>(*sparks);
  Add<PlaySkeletalAnimationState>(fighter, "unknown");
  const float duration = timeline.CalculatePredictedDuration(0);
  // The terms follow the order of the steps and make 3.63 seconds, with 2 for the animation that
  // the skeleton does not have.
  EXPECT_NEAR(duration, 0.5 + 0.8 + 0.33 + 2, 0.25);

  struct Moment {
    float height, strike, spark;
    bool sparks;
  };
  auto moment = [&] {
    return Moment{fighter.GetTransform().LocalPosition().y, wolf->Time(), sparks->Time(),
                  sparks->Object().ActiveSelf()};
  };
  timeline.Update(0);
  // With 3.63 seconds this gives 108 + 2 = 110 frames, about 3.67 seconds, so the loop runs just
  // past the end.
  for (int frame = 0; frame < int(duration * 30) + 2; ++frame) {
    Frames(1);  // nothing but the timeline moves them
    timeline.Update(1 / 30.f);
    if (frame % 7 != 0) continue;
    const Moment played = moment();
    const std::string heardSoFar = heard;
    // The target is the time already reached, so the seek has to change nothing that can be seen.
    timeline.SeekTo(timeline.GetElapsed());
    const Moment sought = moment();
    EXPECT_NEAR(sought.height, played.height, 0.01f) << frame;
    EXPECT_EQ(sought.sparks, played.sparks) << frame;
    // The clock of the sparks counts while they are active; otherwise both sides become 0 and
    // agree.
    EXPECT_NEAR(played.sparks ? sought.spark : 0, played.sparks ? played.spark : 0, 0.01f);
    const bool strikes = wolf->animation == "strike";
    EXPECT_NEAR(strikes ? sought.strike : 0, strikes ? played.strike : 0, 0.01f) << frame;
    // Drops what the seek may have added, so that the final "bite" comes from played frames alone.
    heard = heardSoFar;
  }
  EXPECT_EQ(heard, "bite");
  EXPECT_TRUE(timeline.IsFinished());
  EXPECT_EQ(fighter.GetTransform().LocalPosition().y, 4) << "the end of the jump stays";
  EXPECT_EQ(wolf->animation, "idle");
  EXPECT_TRUE(wolf->loops);

  timeline.Reset();
  EXPECT_EQ(fighter.GetTransform().LocalPosition().y, 0);
  EXPECT_FALSE(sparks->Object().ActiveSelf());
}

// The terrain's scene may go before the timeline that shows it.
TEST_F(EffectStatesTest, WhatIsGoneIsLeftOut) {
  Add<PlayAnimatorState>(fighter, "jump");
  Add<PlaySkeletalAnimationState>(fighter, "strike");
  Add<MoveTargetToPositionState>(
      Vector3{}, Vector3{5, 0, 0}, fighter.GetTransform(),
      MoveTargetToPositionState::Curves{.x = Curve::Linear({0, 0}, {1, 1})},
      MoveTargetToPositionState::Space::World);
  Add<EmitParticleState>(*sparks);
  timeline.CalculatePredictedDuration(0);
  // Two seconds lie beyond the jump and the strike, which end at about 1.3, so later steps have
  // been reached before their targets go.
  timeline.SeekTo(2);
  fighter.Destroy();
  sparks->Object().Destroy();
  // Lets a frame pass between the destruction and the next use by the timeline.
  Frames(1);
  timeline.Update(1);
  timeline.Reset();
  EXPECT_FALSE(timeline.IsFinished());
}

}  // namespace
