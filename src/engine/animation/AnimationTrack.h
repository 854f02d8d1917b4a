#pragma once

#include "engine/animation/AnimationTarget.h"
#include "engine/animation/Curve.h"

/// How an animation changes one field: through keys like those of a curve. Numbers, vectors and
/// colours move from key to key; flags, sprites and all else wait for the next one.
class AnimationTrack {
 public:
  AnimationTrack(const std::string& target, const ContentValue& keys);

  float Duration() const;
  /// The value at a time. `room` is memory that the caller keeps for it.
  const std::any& At(float time, std::any& room) const;

  AnimationTarget target;

 private:
  struct Step {
    float time;
    std::any value;
  };
  struct Numbers;
  static const Numbers* NumbersOf(const std::type_info& type);

  const Numbers* numbers_ = nullptr;  // of a type that is made of them
  std::vector<Curve> curves_;         // one for each
  std::vector<Step> steps_;           // of any other type
};
