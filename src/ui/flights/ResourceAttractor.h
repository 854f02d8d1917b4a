#pragma once

#include <cstdint>

#include "engine/animation/Animator.h"

enum class Resources : std::int32_t;

/// A place on the screen to which icons of gained resources fly: the counter of one resource, or a
/// place for all others.
class ResourceAttractor : public Listed<ResourceAttractor> {
 public:
  enum class ResourceAttractorType { Misc, Specific, Crafting };
  ResourceAttractorType attractorType = ResourceAttractorType::Specific;
  Resources resourceToAttract{};  ///< of a specific one
  int attractorPriority = 0;      ///< of several the highest attracts

  /// Shown while something is on its way, unless it is a specific one.
  Handle<Animator> attractorAnimator;
  std::string attractionStartAnim, attractionEndAnim;
  Handle<SceneObject> attractionParticle;

  /// Missing where nothing attracts it.
  static Handle<ResourceAttractor> For(Resources resource);

  void SetMiscAttraction(bool attracts);

 protected:
  void OnDisable() override;

 private:
  int attractionCount_ = 0;
};
