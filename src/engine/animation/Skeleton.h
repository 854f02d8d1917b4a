#pragma once

#include "engine/animation/Curve.h"
#include "engine/assets/Texture.h"
#include "engine/values/Ref.h"

struct Mesh;

/// A figure whose parts are cut out of one picture and move on their own, from
/// content/skeletons/NAME.json. Lengths are the picture's, from its lower left:
///
///   { "picture": "wolf",
///     "parts": [{ "name": "tail", "parent": "body", "area": [0, 0, 40, 16], "pivot": [38, 8],
///                 "position": [-50, 20] }, ...],
///     "animations": {
///       "idle": { "parts": { "tail": { "rotation": [[0, -8], [0.6, 8, "Smooth"], [1.2, -8]] } },
///                 "events": [{ "at": 0.4, "name": "SFX:sniff" }] } } }
class Skeleton : public Asset {
 public:
  struct Part {
    std::string name;
    std::string parent;  ///< moves and turns this one too
    Rect area;           ///< of the picture
    Vector2 pivot;       ///< the point in the picture about which it turns
    Vector2 position;    ///< of that point, seen from the parent's
    float rotation = 0;  ///< degrees
  };
  /// What an animation adds to a part's place, and what its size and opacity are multiplied by.
  struct Motion {
    Curve x, y, rotation, scaleX, scaleY, opacity;
  };
  struct Event {
    float at = 0;
    std::string name;
  };
  struct Animation {
    float length = 0;  ///< seconds; unless the file says it, up to the last key and event
    std::map<std::string, Motion> parts;
    std::vector<Event> events;  ///< by time
  };

  explicit Skeleton(const ContentValue& value);

  /// Null for an unknown one.
  const Animation* Find(const std::string& name) const;
  /// A new mesh with the parts of the picture, which Pose puts in their places.
  Ref<Mesh> Cut() const;
  /// Shows a moment of an animation, or without one the figure at rest.
  void Pose(const Animation* animation, float moment, Mesh& mesh) const;

  Handle<Texture> picture;
  std::vector<Part> parts;  ///< the first lies behind the others
  std::map<std::string, Animation> animations;

 private:
  void FindParents(const ContentValue& value);

  std::vector<int> parents_;  // of the parts, by index; -1 for none
};
