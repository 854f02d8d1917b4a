#pragma once

#include <map>

#include "engine/animation/AnimationTrack.h"
#include "engine/content/Asset.h"

/// A call that an animation makes at a moment.
struct AnimationEvent {
  float at = 0;
  AnimationTarget target;
  std::any argument;
};

/// What an animator can show: a movement of objects and their components, or a pose.
struct AnimatorState {
  /// Code may name a state by this; 0 stands for none.
  static int Hash(std::string_view name);

  std::string name;
  int hash = 0;
  bool loops = false;
  float length = 0;    ///< seconds; unless the file says it, up to the last key and event
  float speed = 1;     ///< of the way through the keys; negative ones go backwards
  std::string like;    ///< an earlier state with the same tracks
  std::string offset;  ///< the animator's parameter that says how far in it begins, from 0 to 1
  std::vector<AnimationTrack> tracks;
  std::vector<AnimationEvent> events;  ///< by time

  /// Where in the keys it is at that moment.
  float KeyTime(float moment) const {
    return speed > 0 ? moment * speed : (moment - length) * speed;
  }
};

/// The states between which animators change, from content/animations/NAME.json. They begin with
/// the first. docs/architecture.md shows the form.
class AnimatorController : public Asset {
 public:
  explicit AnimatorController(const ContentValue& value);

  /// Null for an unknown one.
  const AnimatorState* Find(int hash) const;

  std::vector<AnimatorState> states;
  std::map<std::string, std::string> triggers;  ///< the states that they lead to
};
