/*
 * Sorts the enabled cameras by depth and converts points between the world, the screen and the
 * viewport. Onto builds a Projection from the object's place and the camera's values at each call,
 * and the conversions and rays all go through it, so they follow a moved camera at once.
 */
#include "engine/world/Camera.h"

#include <algorithm>
#include <numbers>

#include "engine/drawing/Painter.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/Projection.h"
#include "engine/world/Screen.h"

MEMBERS(Camera, orthographic, orthographicSize, fieldOfView, depth, layers, background)

void Camera::PutInOrder(std::vector<Camera*>& cameras) {
  const auto isBefore = [](const Camera* a, const Camera* b) { return a->depth < b->depth; };
  cameras = All();
  // There are few, and this needs no memory.
  for (auto next = cameras.begin(); next != cameras.end(); ++next) {
    // Puts each camera behind those of equal depth, so that these keep the order in which they
    // were enabled.
    std::rotate(std::upper_bound(cameras.begin(), next, *next, isBefore), next, next + 1);
  }
}

std::vector<Camera*> Camera::InOrder() {
  std::vector<Camera*> cameras;
  PutInOrder(cameras);
  return cameras;
}

bool Camera::Draws(const SceneObject& object) const {
  return layers.empty() || std::find(layers.begin(), layers.end(), object.layer) != layers.end();
}

float Camera::Aspect() const { return Screen::size.x / Screen::size.y; }

Projection Camera::Onto(Vector2 picture) const {
  const Transform& place = GetTransform();
  // Leaves out the object's scale, which would otherwise stretch the view.
  Matrix4 toWorld = Matrix4::Placement(place.Position(), place.Rotation(), {1, 1, 1});
  float half =
      orthographic ? orthographicSize : std::tan(fieldOfView / 2 * std::numbers::pi_v<float> / 180);
  Vector2 middle = picture / 2;
  // An orthographicSize of 5 on a picture 600 high gives 300 / 5 = 60 of its units for each unit
  // of the world.
  return {toWorld.Inverse(), toWorld, middle,
          Vector2{middle.x / (half * Aspect()), middle.y / half}, !orthographic};
}

Vector3 Camera::WorldToViewport(Vector3 point) const { return Onto({1, 1}).Point(point); }
Vector3 Camera::ViewportToWorld(Vector3 point) const { return Onto({1, 1}).Unproject(point); }
Vector3 Camera::WorldToScreen(Vector3 point) const { return Onto(Screen::size).Point(point); }
Vector3 Camera::ScreenToWorld(Vector3 point) const { return Onto(Screen::size).Unproject(point); }

Ray Camera::ViewportRay(Vector2 point) const {
  Projection seen = Onto({1, 1});
  // At distance 0 this is the camera's own place in perspective, and a point of its plane
  // otherwise.
  Vector3 origin = seen.Unproject({point, 0});
  return {origin, (seen.Unproject({point, 1}) - origin).Normalised()};
}
Ray Camera::ScreenRay(Vector2 point) const {
  return ViewportRay({point.x / Screen::size.x, point.y / Screen::size.y});
}
