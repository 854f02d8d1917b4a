#pragma once

#include <optional>

#include "battle/replay/BattleStep.h"
#include "engine/animation/Curve.h"
#include "engine/math/Vector3.h"
#include "engine/values/Handle.h"

class Animator;
class ParticleSystem;
class SceneObject;
class SkeletalAnimation;
class Transform;

/// Shows a moment of one of an animator's states: 0 is its start, 1 its end. It stands still there
/// until the timeline moves it.
void HoldAt(Animator& animator, int state, float part);
/// The same for what a figure with a skeleton does, in seconds.
void HoldAt(SkeletalAnimation& figure, float moment);

/// Plays a state of an object's animator, and holds its end.
class PlayAnimatorState : public BattlePresentationState {
 public:
  PlayAnimatorState(const SceneObject& object, const std::string& state);

  void Enter(float elapsed) override;
  bool Update(float seconds) override;
  void Apply() override;
  void Revert() override;
  float CalculatePredictedDuration() override;

 private:
  bool IsPlayable() const;
  void Remember();
  void Show(float moment);

  const Handle<Animator> animator_;
  const int state_;
  std::optional<int> previous_;  // what was shown before; none before the step
  float elapsed_ = 0;
};

/// Plays a state once, and then shows again what was there before: a figure that strikes stands
/// idle after it.
class PlayAnimatorOnceState : public PlayAnimatorState {
 public:
  using PlayAnimatorState::PlayAnimatorState;
  void Apply() override { Revert(); }
};

/// Plays an animation of a figure once. Then it does again what it did when the timeline was made:
/// it stands idle, and whoever plays the timeline moves it.
class PlaySkeletalAnimationState : public BattlePresentationState {
 public:
  /// An animation that the figure lacks is the one that it has now.
  PlaySkeletalAnimationState(const SceneObject& figure, const std::string& animation);

  void Enter(float elapsed) override;
  bool Update(float seconds) override;
  void Apply() override { Revert(); }
  void Revert() override;
  float CalculatePredictedDuration() override;

 private:
  const Handle<SkeletalAnimation> figure_;
  std::string idle_, animation_;
  bool idleLoops_ = false;
  float elapsed_ = 0;
};

/// Shows a particle effect once, with all below its object: other effects, and drawings that an
/// animator moves.
class EmitParticleState : public BattlePresentationState {
 public:
  explicit EmitParticleState(ParticleSystem& emitter);

  void Enter(float elapsed) override;
  bool Update(float seconds) override;
  void Apply() override { Revert(); }
  void Revert() override;
  float CalculatePredictedDuration() override;

 private:
  void Show() const;

  const Handle<ParticleSystem> emitter_;
  bool wasActive_ = false;
  float elapsed_ = 0, duration_ = 0;
};

/// Moves something from one place to another. Each axis has a curve of its own, which says how far
/// on the way it is, and axes without one stay as they are.
class MoveTargetToPositionState : public BattlePresentationState {
 public:
  struct Curves {
    Curve x, y, z;
    static Curves All(const Curve& curve) { return {curve, curve, curve}; }
  };
  enum class Space { World, Local };

  MoveTargetToPositionState(Vector3 start, Vector3 end, Transform& target, Curves curves,
                            Space space);

  void Enter(float elapsed) override;
  bool Update(float seconds) override;
  void Apply() override { Place(duration_); }
  /// Also before a jump at the very beginning.
  void Revert() override { Place(-1); }
  float CalculatePredictedDuration() override { return duration_; }

 private:
  void Place(float moment);

  const Vector3 start_, end_;
  const Handle<Transform> target_;
  const Curves curves_;
  const Space space_;
  const float duration_;
  float elapsed_ = 0;
};
