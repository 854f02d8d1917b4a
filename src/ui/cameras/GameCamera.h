#pragma once

#include "engine/animation/Curve.h"
#include "engine/world/Camera.h"

/// Base of the cameras that the player moves: over the map and over the city.
class GameCamera : public Component {
 public:
  Handle<::Camera> Camera;  ///< the first one on its object or below

  virtual bool IsBeingDragged() const = 0;
  virtual bool MoveToTarget() const = 0;
  virtual bool ZoomToTarget() const = 0;
  bool IsMoving() const { return MoveToTarget() || ZoomToTarget(); }

 protected:
  /// This must be called by those who override it.
  void OnCreate() override;
};

/// Leads a camera to a place along curves, as the tutorial does it.
class CameraLerp : public Component {
 public:
  Curve movementCurve;  ///< what part of the way is done after so many seconds
  Curve zoomCurve;      ///< the size of the view then; in perspective, how far it has gone forward

  void Move(Camera& camera, Vector3 target);

 protected:
  void OnDisable() override { StopAllTasks(); }
  virtual void OnLerpComplete() {}

 private:
  Task Lerping(Handle<Camera> camera, Vector3 target);
  void Show(Camera& camera, Vector3 place, float seconds) const;
};
