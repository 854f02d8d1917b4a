/*
 * Drags and zooms an orthographic camera by touch or mouse wheel. OnLateUpdate drops the fingers
 * that began on the interface and turns the rest into a point before, a point after and a zoom
 * factor. Move then shifts the camera to keep the same ground under that point.
 */
#include "example/FieldCamera.h"

#include <algorithm>
#include <cmath>

#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/objects/Members.h"
#include "engine/widgets/CanvasRaycaster.h"
#include "engine/world/Camera.h"

MEMBERS(FieldCamera, area, nearest, farthest)

namespace {

Vector3 GroundAt(const Camera& camera, Vector2 screen) {
  Ray ray = camera.ScreenRay(screen);
  // Follows the ray to height 0: from y = 10 with a direction of y = -0.5, that is 20 along it. A
  // level ray would divide by zero, so the camera must look down at the ground.
  return ray.At(-ray.origin.y / ray.direction.y);
}

}  // namespace

void FieldCamera::OnLateUpdate() {
  Handle<Camera> camera = Object().Get<Camera>();
  std::vector<Touch> fingers;
  for (const Touch& touch : Input::Touches()) {
    bool overInterface =
        EventSystem::current && EventSystem::current->IsOverInterface(touch.finger);
    if (touch.phase == Touch::Phase::Began) {
      // A finger's number can return with a new touch, so its old entry goes first. Only the start
      // counts: a drag begun on the ground goes on across the interface.
      std::erase(ignored_, touch.finger);
      if (overInterface) ignored_.push_back(touch.finger);
    }
    if (!std::count(ignored_.begin(), ignored_.end(), touch.finger)) fingers.push_back(touch);
  }
  if (fingers.size() == 1) {
    Move(*camera, fingers[0].position - fingers[0].movement, fingers[0].position, 1);
  } else if (fingers.size() == 2) {
    const Touch &a = fingers[0], &b = fingers[1];
    Vector2 moved = a.movement + b.movement, middle = (a.position + b.position) / 2;
    float apart = (a.position - b.position).Length();
    float before = (a.position - a.movement - b.position + b.movement).Length();
    // Fingers that go from 80 to 100 apart give 0.8, a smaller and so closer view. Almost touching
    // fingers leave the zoom alone, as the quotient would leap.
    Move(*camera, middle - moved / 2, middle, apart > 1 ? before / apart : 1);
  } else if (Input::Wheel().y != 0 && !CanvasRaycaster::TopmostAt(Input::MousePosition())) {
    Move(*camera, Input::MousePosition(), Input::MousePosition(), std::pow(0.9f, Input::Wheel().y));
  }
}

void FieldCamera::Move(Camera& camera, Vector2 from, Vector2 to, float zoom) {
  // Taken before the size changes, while the other point is taken after it, so their difference
  // makes up for drag and zoom together.
  Vector3 held = GroundAt(camera, from);
  camera.orthographicSize = std::clamp(camera.orthographicSize * zoom, nearest, farthest);
  Vector3 position = GetTransform().Position() + held - GroundAt(camera, to);
  position.x = std::clamp(position.x, area.x, area.Max().x);
  // The area's y is the ground's z.
  position.z = std::clamp(position.z, area.y, area.Max().y);
  GetTransform().SetPosition(position);
}
