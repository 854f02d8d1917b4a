#pragma once

#include "engine/world/Camera.h"
#include "ui/cameras/CameraZoomControl.h"
#include "ui/cameras/MovableCamera.h"
#include "ui/gestures/Gestures.h"

/// Base of the cameras that the player moves, over the map and over the city: a drag moves it over
/// the ground, a pinch or the mouse wheel changes its zoom.
class GameCamera : public Component {
 public:
  /// The one that was enabled last.
  static Global<Handle<GameCamera>> current;

  Handle<::Camera> Camera;  ///< the first one on its object or below
  /// Fingers that went down on the interface move it like others.
  bool ignoreUIElements = false;
  /// What the player sees and touches of the world. Its widgets take taps, while a drag that begins
  /// on one moves the camera.
  Handle<SceneObject> world;
  MovableCamera movement;
  /// What its view is so many times larger by than the scene has it; in perspective, how far it has
  /// gone back. On a screen that is higher than the scene is made for, an orthographic one sees as
  /// much from side to side, and more above and below.
  CameraZoomControl zoom;

  bool IsBeingDragged() const { return movement.IsBeingDragged(); }
  bool MoveToTarget() const { return movement.MoveToTarget(); }
  bool ZoomToTarget() const { return zoom.IsZooming(); }
  bool IsMoving() const { return MoveToTarget() || ZoomToTarget(); }

  /// Places are those that the middle of its view shows.
  void MoveTo(Vector3 place);
  void SnapTo(Vector3 place) { movement.SnapTo(place); }
  /// The widget that lies over the world at a point of the screen; none where the world is in
  /// sight.
  Handle<SceneObject> InterfaceAt(Vector2 screenPoint) const;

 protected:
  // Those who override these call them.
  void OnCreate() override;
  void OnEnable() override;
  void OnLateUpdate() override;

  /// Whether a gesture is meant for it.
  virtual bool Takes(const DragGesture& drag) const;
  virtual bool Takes(const PinchGesture& pinch) const;
  /// The zoom keeps to its `selectedRange`.
  virtual bool HasSelection() const { return false; }
  void ShowZoom();
  /// Of an orthographic view.
  float SizeAt(float zoom) const;

 private:
  void OnDrag(DragGesture& drag);
  void OnPinchStart(const PinchGesture& pinch);
  void OnPinch(const PinchGesture& pinch);
  void OnPinchEnd() { zoom.CheckForThreshold(HasSelection()); }
  void FollowWheel();

  float size_ = 0;       // of its view, as the scene has it
  float shownZoom_ = 0;  // in perspective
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
