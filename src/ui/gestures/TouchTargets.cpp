#include "ui/gestures/TouchTargets.h"

#include <algorithm>

#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/objects/Scenes.h"
#include "engine/world/BoxCollider.h"
#include "engine/world/BoxCollider2D.h"
#include "engine/world/Camera.h"

namespace {

template <class Collider>
Handle<SceneObject> FirstBlocker(const std::vector<Handle<Collider>>& hits) {
  for (const Handle<Collider>& hit : hits) {
    if (hit->Object().tag == "Gesture Blocker") return hit->Object();
  }
  return {};
}

}  // namespace

Handle<SceneObject> TouchTargets::BlockerAt(Vector2 point) {
  if (dragging_ && !Use3D()) return dragBlocker_;
  Handle<SceneObject> found = Cast(point);
  return found ? found : dragBlocker_;
}

Handle<SceneObject> TouchTargets::DragTo(Vector2 point) {
  dragBlocker_ = BlockerAt(point);
  dragging_ = true;
  return dragBlocker_;
}

void TouchTargets::EndDrag() {
  dragBlocker_ = nullptr;
  dragging_ = false;
}

std::vector<Touch> TouchTargets::Fingers() {
  std::vector<Touch> fingers = Input::Touches();
  std::erase_if(fingers, [](const Touch& touch) { return touch.Over(); });
  return fingers;
}

bool TouchTargets::OverInterface() {
  const Handle<EventSystem>& events = EventSystem::current;
  return events && std::any_of(Input::Touches().begin(), Input::Touches().end(),
                               [&](const Touch& t) { return events->IsOverInterface(t.finger); });
}

Handle<SceneObject> TouchTargets::Cast(Vector2 point) {
  if (camera3D) return FirstBlocker(BoxCollider::Hit(camera3D->ScreenRay(point)));
  if (!worldCamera_) {
    Handle<SceneObject> object = Scenes::FindByTag("UI Camera");
    if (object) worldCamera_ = object->Get<Camera>();
  }
  if (!worldCamera_) return {};
  Ray ray = worldCamera_->ScreenRay(point);
  return FirstBlocker(BoxCollider2D::Hit(ray.origin.XY(), ray.direction.XY()));
}
