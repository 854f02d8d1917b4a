#pragma once

#include "engine/animation/AnimatorController.h"
#include "engine/animation/Playhead.h"
#include "engine/world/Listed.h"

/// Shows the states of a controller on its object and all below. When the object becomes active, it
/// begins with the first one; disabled, it keeps its pose. What a state changed goes back to what
/// it was when the next one leaves it alone.
class Animator : public Listed<Animator> {
 public:
  Property<Handle<AnimatorController>> controller{this};
  /// 0 stands still.
  float speed = 1;

  /// Starts a state, which shows from the next step on. Unknown ones change nothing, and so does
  /// all of this while the object is inactive.
  void Play(const std::string& state) { PlayAt(AnimatorState::Hash(state), 0); }
  /// Begins part of the way in: 0 is the start, 1 the end.
  void PlayAt(int stateHash, float normalisedTime);
  /// Keeps the pose until something is played again.
  void Stop();
  /// Goes on at once by that time. The first step after PlayAt just shows the moment asked for.
  void Advance(float seconds);

  /// One without a name before the first.
  const AnimatorState& State() const;
  /// How often the state was played: 0.5 in its middle, 1 at its end, and counting on after it.
  float NormalisedTime() const;
  /// Another state was asked for and does not show yet.
  bool InTransition() const { return !shown_; }
  Event<const AnimatorState&> StateEntered;

  /// Leads to another state, if the controller knows the trigger.
  void SetTrigger(const std::string& name);
  void SetFloat(const std::string& name, float value) { parameters_[name] = value; }

  /// The part of the frame in which all that are enabled go on.
  static void StepAll();

 protected:
  void OnCreate() override { BeginAnew(); }
  void OnEnable() override;
  void OnDisable() override;
  void OnChanged(const void* property) override;
  int Order() const override { return -1; }  // others ask for its state when they are enabled

 private:
  /// A field that the state writes, and what it was before.
  struct Written {
    const AnimationTrack* track;
    AnimationTarget::Owner owner;
    std::any before, now;
  };

  /// If the object was inactive meanwhile.
  void BeginAnew();
  void Begin();
  void Start(const AnimatorState& state, float normalisedTime);
  void Enter();
  void Pose();
  void Raise(const AnimationEvent& event);
  void PutBack(std::vector<Written> written);

  Handle<AnimatorController> source_;  // of the state and the tracks
  const AnimatorState* state_ = nullptr;
  Playhead playhead_;
  bool shown_ = true;
  bool stopped_ = false;
  int activation_ = 0;  // of the object, in which it began
  std::vector<Written> written_;
  std::map<std::string, float> parameters_;
};
