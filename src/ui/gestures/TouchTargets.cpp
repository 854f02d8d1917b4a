/*
 * Tells which blocker lies at a point, which fingers count and whether they are over the
 * interface. BeginFrame must come before the frame's questions, since it notes the fingers that
 * went down on the interface; EndFrame comes after them, so that LiftedOverInterface still sees
 * the answer of the frame before. DragTo and LetCarry change the answers until EndDrag.
 */
#include "ui/gestures/TouchTargets.h"

#include <algorithm>

#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/objects/Scenes.h"
#include "engine/widgets/Canvas.h"
#include "engine/world/BoxCollider.h"
#include "engine/world/BoxCollider2D.h"
#include "engine/world/Camera.h"

namespace {

template <class Collider>
Handle<SceneObject> FirstBlocker(const std::vector<Handle<Collider>>& hits) {
  // The order of the hits decides; boxes without the tag are passed over and do not block what
  // comes after them.
  for (const Handle<Collider>& hit : hits) {
    if (hit->Object().tag == "Gesture Blocker") return hit->Object();
  }
  return {};
}

/// Without a camera the interface lies on the screen's own pixels: the blocker of the canvas in
/// front.
Handle<SceneObject> FrontWidget(Vector2 point) {
  Handle<SceneObject> front;
  int order = 0;
  for (const Handle<BoxCollider2D>& hit : BoxCollider2D::Hit(point)) {
    const Canvas* canvas = Canvas::RootOf(*hit);
    if (!canvas || hit->Object().tag != "Gesture Blocker") continue;
    // Equal orders let the later hit win: of orders 2, 1 and 2, the third is in front.
    if (front && canvas->sortingOrder < order) continue;
    front = hit->Object();
    order = canvas->sortingOrder;
  }
  return front;
}

}  // namespace

Handle<SceneObject> TouchTargets::BlockerAt(Vector2 point) {
  // With flat boxes the drag's first blocker stays, even if that was none. DragTo can still find
  // it, since it sets dragging_ after asking.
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
  carrier_.reset();
}

void TouchTargets::BeginFrame() {
  const std::vector<Touch>& touches = Input::Touches();
  // A finger that begins now may have the number of an earlier one, so the old entry goes and the
  // touch is tested afresh below.
  std::erase_if(fromInterface_, [&](int finger) {
    auto touch = std::ranges::find(touches, finger, &Touch::finger);
    return touch == touches.end() || touch->phase == Touch::Phase::Began;
  });
  for (const Touch& touch : touches) {
    if (touch.phase == Touch::Phase::Began && IsOverInterface(touch)) {
      fromInterface_.push_back(touch.finger);
    }
  }
}

void TouchTargets::EndFrame() {
  wasOverInterface_ = std::ranges::any_of(Input::Touches(), [&](const Touch& touch) {
    return !touch.Over() && IsOverInterface(touch);
  });
}

std::vector<Touch> TouchTargets::Fingers() const {
  std::vector<Touch> fingers = Input::Touches();
  std::erase_if(fingers, [&](const Touch& touch) {
    return touch.Over() || (carrier_ && touch.finger != carrier_);
  });
  return fingers;
}

bool TouchTargets::WereCancelled() const {
  // With no touches left at all this is true too: the fingers went without being lifted.
  return std::ranges::none_of(Input::Touches(), [&](const Touch& touch) {
    return touch.phase != Touch::Phase::Cancelled && (!carrier_ || touch.finger == carrier_);
  });
}

bool TouchTargets::IsOverInterface(const Touch& touch) const {
  // While something is dragged, the event system is off and knows of no finger.
  if (std::ranges::count(fromInterface_, touch.finger)) return true;
  return EventSystem::current && EventSystem::current->IsOverInterface(touch.finger);
}

bool TouchTargets::OverInterface() const {
  return std::ranges::any_of(Input::Touches(),
                             [&](const Touch& touch) { return IsOverInterface(touch); });
}

Handle<SceneObject> TouchTargets::Cast(Vector2 point) {
  if (camera3D) return FirstBlocker(BoxCollider::Hit(camera3D->ScreenRay(point)));
  // Looked up when first needed, and again as long as none is found.
  if (!worldCamera_) {
    Handle<SceneObject> object = Scenes::FindByTag("UI Camera");
    if (object) worldCamera_ = object->Get<Camera>();
  }
  if (!worldCamera_) return FrontWidget(point);
  Ray ray = worldCamera_->ScreenRay(point);
  return FirstBlocker(BoxCollider2D::Hit(ray.origin.XY(), ray.direction.XY()));
}
