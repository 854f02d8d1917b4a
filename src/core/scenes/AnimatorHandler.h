#pragma once

#include "engine/animation/Animator.h"

/// Plays a state of an animator once and then switches the animator off, in the pose of its end, so
/// that objects at rest cost nothing.
class AnimatorHandler : public Component {
 public:
  Handle<Animator> animator;

  /// Nothing happens where the object rests in that state already.
  void PlayAnimationState(std::string state) { PlayAnimationHash(AnimatorState::Hash(state)); }
  /// The same for a state known by the hash of its name.
  void PlayAnimationHash(int state);

 private:
  Task SwitchOffAfter(int state);

  int restsIn_ = 0;
};
