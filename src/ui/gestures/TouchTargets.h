#pragma once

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

  /// The fingers on the glass, without those that were just lifted.
  static std::vector<Touch> Fingers();
  static bool OverInterface();
  /// A lifted finger is over nothing any more: what it was over a frame ago counts as well.
  bool LiftedOverInterface() const { return wasOverInterface_ || OverInterface(); }
  void EndFrame() { wasOverInterface_ = OverInterface(); }

 private:
  Handle<SceneObject> Cast(Vector2 point);

  Handle<Camera> worldCamera_;
  Handle<SceneObject> dragBlocker_;
  bool dragging_ = false;
  bool wasOverInterface_ = false;
};
