/*
 * Keeps the one selected object and tells Handlers whatever happens to it. Selections come in
 * through OnSelected, which replaces or ends the former one; taps, ClearSelection and OnEnabled go
 * through it as well. Each late update compares the camera with remembered positions, to end the
 * selection, to report steps and to notice when the selected object's button leaves the screen.
 */
#include "views/context/ContextUIManager.h"

#include "core/scenes/TransformUtils.h"
#include "engine/widgets/Button.h"
#include "engine/world/Screen.h"
#include "ui/cameras/GameCamera.h"
#include "ui/gestures/Gestures.h"

MEMBERS(ContextUIManager, cameraMoveDistanceToDisable, serverWaitStarted, serverWaitComplete,
        ClearSelection, OnItemSelected, BeginServerWait, EndServerWait)

Global<Event<>> ContextUIManager::ContextUIDeselected;

namespace {

Vector3 CameraPosition() {
  const Handle<GameCamera>& camera = GameCamera::current;
  return camera && camera->Camera ? camera->Camera->GetTransform().Position() : Vector3();
}

bool IsWhollyOnScreen(const Rect& rect) {
  const Vector2 end = rect.Max(), size = Screen::size;
  // A button that just touches the edge still counts as on screen.
  return rect.Min().x >= 0 && rect.Min().y >= 0 && end.x <= size.x && end.y <= size.y;
}

}  // namespace

void ContextUIManager::OnEnable() {
  Listen(Gestures::Taps, &ContextUIManager::OnTap);
  lastStep_ = {};
}

void ContextUIManager::OnTap(const TouchGesture& tap) {
  if (!tap.overInterface && !tap.blocker && selected_) OnSelected(false, selected_);
}

// Takes the handle by value, because callers pass selected_ itself, which is emptied on the way.
void ContextUIManager::OnSelected(bool selected, Handle<SceneObject> object) {
  if (SelectionSuppressed) return;
  selectionActive_ = selected;
  const bool isSelected = object == selected_;
  if (!selected) {
    if (isSelected) Deselect();
    return;
  }
  if (selected_ && !isSelected) {
    // Emptied before the call, so handlers find nothing selected. ContextUIDeselected stays silent
    // here, and whoever waits for it isn't told of a mere replacement.
    Handlers(ContextChange::Disable, std::exchange(selected_, {}));
    // A handler may have called OnEnabled(false) during Disable, for example a ContextUIInstance
    // being disabled, and that clears the flag.
    selectionActive_ = true;
  }
  // Selecting the same object again keeps the point from which the camera's way is measured and
  // only repeats the events below.
  if (!selected_) {
    selected_ = object;
    selectedFrom_ = CameraPosition();
  }
  Handlers(ContextChange::Enable, object);
  // No step was made, but those that listen for camera steps thus run once at the selection too.
  Handlers(ContextChange::CameraMoved, {});
}

void ContextUIManager::Deselect() {
  // Both events find Selected() empty already; only Disable still carries the former object.
  const Handle<SceneObject> former = std::exchange(selected_, {});
  ContextUIDeselected();
  Handlers(ContextChange::Disable, former);
}

void ContextUIManager::ClearSelection() {
  if (!selected_) return;
  Handlers(ContextChange::Moved, Object());
  OnSelected(false, selected_);
}

void ContextUIManager::OnUpdated(const Handle<SceneObject>& object) {
  const bool isSelected = object == selected_;
  Handlers(isSelected ? ContextChange::EnableThis : ContextChange::DisableThis, object);
}

void ContextUIManager::OnActive(bool active, const Handle<SceneObject>& object) {
  // Only a change is told: a second menu that reports itself active raises nothing.
  if (active != isActive_) {
    Handlers(active ? ContextChange::Active : ContextChange::Inactive, object);
  }
  isActive_ = active;
}

void ContextUIManager::OnLateUpdate() {
  const Handle<GameCamera>& camera = GameCamera::current;
  // WatchButton relies on this check, as it uses the camera without one of its own.
  if (!camera || !camera->Camera) return;
  WatchCamera(CameraPosition(), camera->IsMoving());
  WatchButton();
}

bool ContextUIManager::HasMoved(Vector3 from, Vector3 to) const {
  return (to - from).Length() > cameraMoveDistanceToDisable;
}

void ContextUIManager::WatchCamera(Vector3 camera, bool movesByItself) {
  if (movesByItself) {
    // The starting point travels along, so only the player's share counts. With a limit of 2, a
    // glide of 10 followed by a drag of 1.5 keeps the selection.
    selectedFrom_ = camera;
  } else if (selected_ && HasMoved(selectedFrom_, camera)) {
    ClearSelection();
  }
  // Measured from the last step, not the last frame, so slow movement adds up: at 0.5 a frame and
  // a limit of 2, the fifth frame makes the step.
  if (!HasMoved(lastStep_, camera)) return;
  lastStep_ = camera;
  Handlers(ContextChange::CameraMoved, {});
}

/// It leaves the screen only where the camera turns away.
void ContextUIManager::WatchButton() {
  const Seen seen{selected_, CameraPosition(), GameCamera::current->Camera->orthographicSize};
  // The search for the button and its screen rectangle is repeated only when the selection, the
  // camera's position or its size differs.
  if (seen == seen_) return;
  seen_ = seen;
  const Handle<Button> button = selected_ ? selected_->GetInChildren<Button>() : nullptr;
  // No button counts as off screen, and so does no selection. An object selected from that state
  // has to be seen on screen once before it can leave.
  const bool isOffscreen = !button || !IsWhollyOnScreen(TransformUtils::CalculateScreenRect(
                                          button->GetTransform(), *GameCamera::current->Camera));
  const bool hasLeft = selected_ && isOffscreen && !wasOffscreen_;
  wasOffscreen_ = isOffscreen;
  if (hasLeft) Handlers(ContextChange::Offscreen, Object());
}
