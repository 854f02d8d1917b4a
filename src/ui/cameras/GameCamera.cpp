#include "ui/cameras/GameCamera.h"

#include <algorithm>

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"

MEMBERS(GameCamera, Camera)
MEMBERS(CameraLerp, movementCurve, zoomCurve)

void GameCamera::OnCreate() {
  BaseHookRuns<GameCamera, "OnCreate">();
  if (!Camera) Camera = Object().GetInChildren<::Camera>();
}

void CameraLerp::Move(Camera& camera, Vector3 target) {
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
    if (!camera) co_return;
  }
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
