#pragma once

#include "engine/math/Rect.h"
#include "engine/objects/Component.h"

class Camera;

/// Lets the player drag the ground under the camera on its object, and zoom with two fingers or the
/// mouse wheel. Fingers that went down on the interface are left to it.
class FieldCamera : public Component {
 public:
  Rect area{-10, -10, 20, 20};  // of the ground; where the middle of the view may lie
  float nearest = 3, farthest = 12;

 protected:
  void OnLateUpdate() override;

 private:
  /// Brings the ground that was seen at `from` to `to`.
  void Move(Camera& camera, Vector2 from, Vector2 to, float zoom);

  std::vector<int> ignored_;  // fingers that belong to the interface
};
