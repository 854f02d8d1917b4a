#pragma once

#include "engine/animation/Animator.h"

/// Plays a state of an animator once and then switches the animator off, in the pose of its end, so
/// that objects at rest cost nothing.
class AnimatorHandler : public Component {
 public:
  Handle<Animator> animator;

  /// Nothing happens where the object rests in that state already.
  void PlayAnimationState(const std::string& state);
  /// The same for the id of a state's name, as data and messages have it. Unknown ones are ignored.
  void PlayAnimationId(int id);

 private:
  Task SwitchOffAfter(std::string state);

  std::string restsIn_;
};
