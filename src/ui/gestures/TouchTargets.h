#pragma once

#include <optional>

#include "engine/input/Touch.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/Camera.h"

/// What lies under the fingers.
class TouchTargets {
 public:
  /// Finds boxes in space as this one sees them, in place of flat ones as the camera tagged "UI
  /// Camera" does.
  Handle<Camera> camera3D;
  bool Use3D() const { return bool(camera3D); }

  /// The object tagged "Gesture Blocker" at that point. A drag keeps the one that it began on; with
  /// 3D rays, the last one that it met.
  Handle<SceneObject> BlockerAt(Vector2 point);

  /// Of a drag, whose end forgets it.
  Handle<SceneObject> DragTo(Vector2 point);
  void EndDrag();

  void BeginFrame();

  /// The fingers on the glass, without those that were just lifted. While one of them carries
  /// something, it is the only one.
  std::vector<Touch> Fingers() const;
  /// Until the end of the drag.
  void LetCarry(const Touch& finger) { carrier_ = finger.finger; }
  bool IsCarrying() const { return carrier_.has_value(); }
  /// Nobody has lifted the fingers that are gone.
  bool WereCancelled() const;

  /// One of them is, or went down there.
  bool OverInterface() const;
  /// A lifted finger is over nothing any more: what it was over a frame ago counts as well.
  bool LiftedOverInterface() const { return wasOverInterface_ || OverInterface(); }
  void EndFrame();

 private:
  Handle<SceneObject> Cast(Vector2 point);
  bool IsOverInterface(const Touch& touch) const;

  Handle<Camera> worldCamera_;
  Handle<SceneObject> dragBlocker_;
  bool dragging_ = false;
  std::optional<int> carrier_;
  std::vector<int> fromInterface_;  // fingers that went down on it
  bool wasOverInterface_ = false;
};
