/*
 * Feeds drags, pinches and the mouse wheel to a MovableCamera and a CameraZoomControl, and applies
 * the zoom to the engine's camera. The gesture handlers change the state of these two; in each
 * late update the wheel is read, the zoom advanced and shown, and then the camera moved.
 * CameraLerp works apart from that and leads a camera along curves in a task of its own, while
 * CameraInherit copies a field of view.
 */
#include "ui/cameras/GameCamera.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Input.h"
#include "engine/input/PointerEvents.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"
#include "engine/world/Screen.h"

using Range = CameraZoomControl::Range;

MEMBERS(GameCamera, Camera, ignoreUIElements, world, movement, zoom)
MEMBERS(MovableCamera, margin, holdsView, slide, acceleration, deceleration, maxVelocity)
MEMBERS(CameraZoomControl, curve, range, selectedRange, lerpBackTime, lerpBackExponent)
MEMBERS(Range, min, max)
MEMBERS(CameraLerp, movementCurve, zoomCurve)

Global<Handle<GameCamera>> GameCamera::current;

void GameCamera::OnCreate() {
  BaseHookRuns<GameCamera, "OnCreate">();
  if (!Camera) Camera = Object().GetInChildren<::Camera>();
  movement.SetCamera(Camera);
  // Read before ShowZoom writes to the same field: SizeAt takes this as the size at a zoom of 1.
  size_ = Camera->orthographicSize;
  // With this as the zoom already shown, the first ShowZoom leaves a perspective camera where the
  // scene has put it.
  shownZoom_ = zoom.GetZoom();
  ShowZoom();
}

void GameCamera::OnEnable() {
  BaseHookRuns<GameCamera, "OnEnable">();
  current = this;
  movement.OnDragEnd();  // nobody told it while it was off
  movement.EndTravel();
  if (world) {
    // They come before the gesture itself, which asks for it.
    Listen(Gestures::Touches,
           [this](const TouchGesture& touch) { ignoreUIElements = !InterfaceAt(touch.position); });
    Listen(Gestures::PinchStarts, [this](const PinchGesture& pinch) {
      ignoreUIElements = !InterfaceAt(pinch.centre * Screen::size);
    });
  }
  Listen(Gestures::Drags, &GameCamera::OnDrag);
  Listen(Gestures::Releases, [this] { movement.OnDragEnd(); });
  Listen(Gestures::PinchStarts, &GameCamera::OnPinchStart);
  Listen(Gestures::Pinches, &GameCamera::OnPinch);
  Listen(Gestures::PinchEnds, &GameCamera::OnPinchEnd);
}

bool GameCamera::Takes(const DragGesture& drag) const {
  const bool isFree = !drag.blocker || GetTransform().IsBelow(drag.blocker->GetTransform());
  return isFree && !drag.carries && (ignoreUIElements || !drag.overInterface);
}

bool GameCamera::Takes(const PinchGesture& pinch) const {
  return ignoreUIElements || !pinch.overInterface;
}

Handle<SceneObject> GameCamera::InterfaceAt(Vector2 screenPoint) const {
  const Handle<SceneObject> widget = PointerEvents::topmostAt(screenPoint);
  const bool isWorld = widget && world && widget->GetTransform().IsBelow(world->GetTransform());
  return isWorld ? nullptr : widget;
}

void GameCamera::OnDrag(DragGesture& drag) {
  if (!Takes(drag)) return;
  movement.OnDrag(drag.offset);
  drag.used = true;
}

void GameCamera::OnPinchStart(const PinchGesture& pinch) {
  if (!Takes(pinch)) return;
  // A pinch ends dragging and sliding, but a camera on its way to a place goes on, since Reset
  // would drop that journey too.
  if (!MoveToTarget()) movement.Reset();
  zoom.Reset();
}

void GameCamera::OnPinch(const PinchGesture& pinch) {
  if (!Takes(pinch)) return;
  zoom.Calculate(pinch.ratio);
  ShowZoom();
}

/// The pinch of those who have a mouse.
void GameCamera::FollowWheel() {
  constexpr float kStep = 1.1f;  // for each notch
  const float turns = Input::Wheel().y;
  if (turns == 0 || InterfaceAt(Input::MousePosition())) return;
  // A turn of the wheel is a whole pinch, begun and ended in one frame: two notches give a ratio
  // of 1.1 * 1.1 = 1.21, and the glide back into the range is set up at once.
  zoom.Reset();
  zoom.Calculate(std::pow(kStep, turns));
  zoom.CheckForThreshold(HasSelection());
}

void GameCamera::MoveTo(Vector3 place) {
  if (!MoveToTarget()) zoom.Reset();
  movement.MoveTo(place);
}

float GameCamera::SizeAt(float zoom) const {
  constexpr float kShape = 16.0f / 9;  // of the screen that scenes are made for
  // At an aspect of 4:3 the factor is 1.78 / 1.33 = 1.33, so the height grows by what the width
  // lacks; at 2:1 it would be 0.89 and is held at 1.
  return size_ * zoom * std::max(kShape / Camera->Aspect(), 1.0f);
}

void GameCamera::ShowZoom() {
  if (zoom.curve.keys.empty()) return;
  // A perspective camera moves by the difference to the zoom shown last, so a call without a
  // change moves nothing, and shifts over the ground in between are kept.
  const float before = std::exchange(shownZoom_, zoom.GetZoom());
  if (Camera->orthographic) {
    Camera->orthographicSize = SizeAt(shownZoom_);
  } else {
    Transform& place = Camera->GetTransform();
    place.SetPosition(place.Position() + place.Forward() * (before - shownZoom_));
  }
}

void GameCamera::OnLateUpdate() {
  BaseHookRuns<GameCamera, "OnLateUpdate">();
  FollowWheel();
  zoom.Update(Clock::DeltaTime());
  ShowZoom();
  movement.Update(Clock::DeltaTime());
}

void CameraLerp::Move(Camera& camera, Vector3 target) {
  // A second task would otherwise fight with the first over the camera's position.
  StopAllTasks();
  StartTask(Lerping(camera, target));
}

Task CameraLerp::Lerping(Handle<Camera> camera, Vector3 target) {
  const Vector3 start = camera->GetTransform().Position();
  const float length = std::max(movementCurve.Duration(), zoomCurve.Duration());
  for (float passed = 0; passed < length; passed += Clock::DeltaTime()) {
    const float part = std::clamp(movementCurve.At(passed), 0.0f, 1.0f);
    Show(*camera, Vector3::Lerp(start, target, part), passed);
    co_await NextFrame();
    // The camera may be gone after the wait, and both the next round and the lines after the loop
    // use it.
    if (!camera) co_return;
  }
  // Frames seldom fall exactly on the end of the curves, so the end is set here.
  if (camera->orthographic) camera->orthographicSize = zoomCurve.At(length);
  camera->GetTransform().SetPosition(target);
  OnLerpComplete();
}

void CameraLerp::Show(Camera& camera, Vector3 place, float seconds) const {
  const float zoom = zoomCurve.At(seconds);
  if (camera.orthographic) {
    camera.orthographicSize = zoom;
  } else {
    place += camera.GetTransform().Forward() * zoom;
  }
  camera.GetTransform().SetPosition(place);
}

namespace {

/// Sees as wide as another camera.
class CameraInherit : public Component {
 public:
  Handle<Camera> cameraFrom;

 protected:
  void OnLateUpdate() override {
    const Handle<Camera> own = Object().Get<Camera>();
    if (cameraFrom && own) own->fieldOfView = cameraFrom->fieldOfView;
  }
};
MEMBERS(CameraInherit, cameraFrom)

}  // namespace
