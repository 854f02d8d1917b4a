/*
 * Lifts a clone of the widget after a hold and moves it with the finger over surfaces found by
 * their 2D colliders. OnDrag leads to Step, which starts the hold, makes the copy or moves it.
 * MoveTo looks for a drop target and keeps `covered_` up to date, so that a release knows where to
 * drop. `copy_` marks a copy in flight and must be set before MoveTo runs; EndCopy clears it.
 */
#include "ui/gestures/InputDragHandler.h"

#include "engine/input/EventSystem.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/ScreenRay.h"
#include "engine/world/BoxCollider2D.h"
#include "engine/world/Camera.h"

MEMBERS(InputDragHandler, dragArea, dragAreaRoot, canDragIfEnabledObject, dragOnSurfaces,
        rotateToSurfaces, scaleToSurfaces, disableOnSurfaces)

namespace {

/// What is under that point of a canvas, without the copy itself.
std::vector<Handle<SceneObject>> SurfacesAt(Vector2 point, const Canvas& canvas,
                                            const SceneObject& copy) {
  Ray ray{{point.x, point.y, 0}, {0, 0, 1}};
  if (const Handle<Camera>& camera = *canvas.camera) ray = camera->ScreenRay(point);
  std::vector<Handle<SceneObject>> found;
  for (const auto& hit : BoxCollider2D::Hit(ray.origin.XY(), ray.direction.XY())) {
    const Transform& place = hit->GetTransform();
    bool own = &hit->Object() == &copy || place.IsBelow(copy.GetTransform());
    if (!own && place.AsRect()) found.push_back(hit->Object());
  }
  return found;
}

/// An error of a target must not leave the copy behind.
template <class Event>
void Tell(const InputDropHandler& target, const Event& event) {
  Guarded([&] { return target.Name() + " takes what is dragged"; }, event);
}

}  // namespace

void InputDragHandler::DisableDragHandlers() {
  if (!hears_) return;
  DragHandlerBase::DisableDragHandlers();
  EndCopy({});
  // Once unsubscribed, this hears no release, so the hold and IsBeingDragged are cleared here.
  DragHandlerBase::OnEndDrag({});
}

void InputDragHandler::OnDrag(DragGesture& drag) {
  // A dialog blocks what lies behind it, not its own cards.
  if (!drag.blocker || GetTransform().IsBelow(drag.blocker->GetTransform())) Step(drag);
  // After Step, so that the frame in which the copy is made already sets `carries`.
  DragHandlerBase::OnDrag(drag);
}

void InputDragHandler::Step(const DragGesture& drag) {
  if (drag.first && (!canDragIfEnabledObject || canDragIfEnabledObject->ActiveInHierarchy())) {
    // The hold is judged by where the finger went down, as it may have moved on by now.
    BeginHold(drag.start);
  }
  // On a busy device the first step may be the only one.
  if (copy_) {
    MoveTo(drag.position, drag.offset);
  } else if (IsReady(drag.position)) {
    ForgetHold();
    InstantiateDraggingObject(drag.position);
  }
}

SceneObject& InputDragHandler::InstantiateDraggingObject(Vector2 position) {
  RectTransform& ground = Ground();
  SceneObject& copy = SceneObject::Clone(Object(), ground);
  copy.name = Name() + "_dragObject";
  // The copy has this component too and must not answer the same finger.
  copy.Get<InputDragHandler>()->DisableDragHandlers();
  copy_ = copy;
  LetOthersDrag(false);
  CanvasGroup::LetTouchesThrough(copy);

  plane_ = dragOnSurfaces ? &ground : Canvas::RootOf(*this)->GetTransform().AsRect();
  normalScale_ = GetTransform().LocalScale();
  start_ = position;
  MoveTo(position, {});
  if (EventSystem::current) EventSystem::current->Select(Object());
  IsBeingDragged = true;
  Cloned(copy);
  onDrag();
  return copy;
}

void InputDragHandler::OnEndDrag(const ReleaseGesture& release) {
  DragHandlerBase::OnEndDrag(release);
  if (!copy_) return;
  // A last move brings `covered_` up to the point of release; a cancelled drag gets no target.
  if (!release.cancelled) MoveTo(release.position, {});
  EndCopy(release.cancelled ? nullptr : covered_);
  onDragEnd();
}

void InputDragHandler::EndCopy(Handle<InputDropHandler> target) {
  if (!copy_) return;
  // Needs `copy_` still set: the covered target is told with it that the copy has left, and that
  // before the drop.
  Cover({}, {});
  // Whoever takes it may close the page, and with it this.
  Handle<SceneObject> copy = std::exchange(copy_, nullptr);
  if (target) Tell(*target, [&] { target->Drop(*copy, start_); });
  if (copy) copy->Destroy();
  LetOthersDrag(true);
  if (EventSystem::current) EventSystem::current->Select(nullptr);
}

void InputDragHandler::MoveTo(Vector2 position, Vector2 movement) {
  // The finger is projected onto the plane of the step before. The surface found below gives the
  // plane for the next step, though rotation and scale follow it at once.
  RectTransform& before = plane_ ? *plane_ : Ground();
  std::optional<Vector2> point = ScreenRay(position, *this).On(before);

  Handle<InputDropHandler> target;
  Handle<SceneObject> surface;
  // The first surface with a drop handler wins, even if others were found before it; without one,
  // the first surface found counts.
  for (const Handle<SceneObject>& under : SurfacesAt(position, *Canvas::RootOf(*this), *copy_)) {
    if (!surface) surface = under;
    if (!(target = under->Get<InputDropHandler>())) continue;
    surface = under;
    break;
  }
  plane_ = surface ? surface->GetTransform().AsRect() : &Ground();
  if (!point) return Cover({}, {});

  Transform& follower = (dragArea ? *dragArea : *copy_).GetTransform();
  follower.SetPosition(before.LocalToWorld().Point(*point));
  if (surface && rotateToSurfaces) follower.SetRotation(plane_->Rotation());
  Cover(target, movement);
  if (scaleToSurfaces) FitTo(surface && (!target || target->scalesDragObject));
  if (disableOnSurfaces) copy_->SetActive(!target || !target->hidesDragObject);
}

void InputDragHandler::FitTo(bool surface) {
  Transform& copy = copy_->GetTransform();
  Vector2 own = copy.AsRect()->Size(), room = plane_->Size();
  // A copy of 100 by 50 on a surface of 200 by 200 gets the scale (2, 4, 1). A copy with a side of
  // 0 would divide by zero, so it takes the normal scale.
  bool fits = surface && own.x > 0 && own.y > 0;
  copy.SetLocalScale(fits ? Vector3{room.x / own.x, room.y / own.y, 1} : normalScale_);
}

void InputDragHandler::Cover(Handle<InputDropHandler> target, Vector2 movement) {
  if (target && !target->ActiveAndEnabled()) target = nullptr;
  // A target that stays the same hears Covered in every step, but Left only on a change. A
  // disabled one counts as none.
  Handle<InputDropHandler> left = std::exchange(covered_, target);
  if (left && left != target) Tell(*left, [&] { left->Left(*copy_); });
  if (target) Tell(*target, [&] { target->Covered(*copy_, movement); });
}

void InputDragHandler::LetOthersDrag(bool let) {
  if (!dragAreaRoot) return;
  for (const auto& other :
       dragAreaRoot->GetAllInChildren<InputDragHandler>(SceneObject::Inactive::Skipped)) {
    // Disabled components are skipped; they subscribe by themselves in OnEnable.
    if (&other->Object() == &Object() || !other->ActiveAndEnabled()) continue;
    let ? other->EnableDragHandlers() : other->DisableDragHandlers();
  }
}

RectTransform& InputDragHandler::Ground() const {
  if (dragArea) return *dragArea->GetTransform().AsRect();
  return *Canvas::RootOf(*this)->GetTransform().AsRect();
}
