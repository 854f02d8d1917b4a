// Movements that scenes need beside what their animators do.
#include "engine/animation/Animator.h"
#include "engine/language/Random.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"

namespace {

/// Lets controls fast-forward the game, until they are gone.
class SpeedUpAnimation : public Component {
 public:
  float increasedSpeed = 3;

  void SpeedUpTime() { Clock::timeScale = increasedSpeed; }
  void ReturnToNormalSpeed() { Clock::timeScale = 1; }

 protected:
  void OnDisable() override { ReturnToNormalSpeed(); }
};
MEMBERS(SpeedUpAnimation, increasedSpeed, SpeedUpTime, ReturnToNormalSpeed)

/// Gives animators a parameter, random ones so that copies do not move in step.
class AnimationFloatParameterController : public Component {
 public:
  std::vector<Handle<Animator>> animators;
  std::string parameter;
  float value = 0;
  bool random = false;

 protected:
  void OnEnable() override {
    if (random) value = Random::Value();
    for (const Handle<Animator>& animator : animators) {
      if (animator) animator->SetFloat(parameter, value);
    }
  }
};
MEMBERS(AnimationFloatParameterController, animators, parameter, value, random)

}  // namespace
