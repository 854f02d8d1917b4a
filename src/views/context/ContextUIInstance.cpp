/*
 * Passes the manager's selection changes on to events that a scene can wire up, and the scene's
 * calls back to the manager. Both components subscribe to the manager's Handlers when enabled and
 * unsubscribe when disabled. ContextUIInstance turns each change into one or two events, while
 * ContextUIPlacement reacts to Enable alone and moves its UIRoot.
 */
#include "views/context/ContextUIInstance.h"

#include "ui/cameras/GameCamera.h"

MEMBERS(ContextUIInstance, OnContextEnableEvent, OnContextDisableEvent, OnContextEnableThisEvent,
        OnContextDisableThisEvent, OnContextActiveEvent, OnContextInactiveEvent,
        OnContextOffscreenEvent, OnContextMovedEvent, OnCameraMovedEvent,
        OnContextItemSelectedEvent, OnBecameEnabled, OnBecameDisabled, ignoreInertia, OnActive,
        OnInactive, OnEnabled, OnDisabled, OnItemSelected)
MEMBERS(ContextUIPlacement, UIRoot, LeftOffset, RightOffset)

void ContextUIInstance::OnEnable() {
  ContextUIManager::Instance->Handlers += {this, &ContextUIInstance::OnContext};
  // Comes after the subscription, so a selection that its listeners make already reaches this
  // instance.
  OnBecameEnabled();
}

void ContextUIInstance::OnDisable() {
  // Runs while still subscribed, so that the Disable it brings about reaches this instance too and
  // its menu can be hidden.
  OnDisabled();
  // The manager may be gone first, and its handlers with it.
  if (!ContextUIManager::Instance) return;
  ContextUIManager::Instance->Handlers -= {this, &ContextUIInstance::OnContext};
}

void ContextUIInstance::OnActive() { ContextUIManager::Instance->OnActive(true, Object()); }
void ContextUIInstance::OnInactive() { ContextUIManager::Instance->OnActive(false, Object()); }
void ContextUIInstance::OnEnabled() { ContextUIManager::Instance->OnEnabled(true); }
void ContextUIInstance::OnItemSelected() { ContextUIManager::Instance->OnItemSelected(); }

void ContextUIInstance::OnDisabled() {
  OnBecameDisabled();
  if (ContextUIManager::Instance) ContextUIManager::Instance->OnEnabled(false);
}

void ContextUIInstance::OnContext(ContextChange change, const Handle<SceneObject>& object) {
  using enum ContextChange;
  switch (change) {
    case Enable:
      OnContextEnableEvent();
      // Everyone hears the general event, and those at or below the object also hear the other
      // one. When a house is selected, a sign on it gets both events, a sign elsewhere only the
      // first.
      [[fallthrough]];
    case EnableThis:
      if (BelongsTo(object)) OnContextEnableThisEvent();
      return;
    case Disable:
      OnContextDisableEvent();
      [[fallthrough]];
    case DisableThis:
      if (BelongsTo(object)) OnContextDisableThisEvent();
      return;
    case Active:
      return OnContextActiveEvent();
    case Inactive:
      return OnContextInactiveEvent();
    case Offscreen:
      return OnContextOffscreenEvent();
    case Moved:
      return OnContextMovedEvent();
    case CameraMoved:
      if (HearsCamera()) OnCameraMovedEvent();
      return;
    case ItemSelected:
      return OnContextItemSelectedEvent();
  }
}

bool ContextUIInstance::BelongsTo(const Handle<SceneObject>& object) const {
  // The object can be empty, for instance when an instance is disabled while nothing is selected;
  // then it belongs to nobody.
  return object && (object == &Object() || GetTransform().IsBelow(object->GetTransform()));
}

bool ContextUIInstance::HearsCamera() const {
  const Handle<GameCamera>& camera = GameCamera::current;
  // With ignoreInertia set, a missing camera counts as one that isn't dragged.
  return !ignoreInertia || (camera && camera->IsBeingDragged());
}

void ContextUIPlacement::OnEnable() {
  ContextUIManager::Instance->Handlers += {this, &ContextUIPlacement::OnContext};
}

void ContextUIPlacement::OnDisable() {
  if (!ContextUIManager::Instance) return;
  ContextUIManager::Instance->Handlers -= {this, &ContextUIPlacement::OnContext};
}

void ContextUIPlacement::OnContext(ContextChange change, const Handle<SceneObject>& object) {
  const Handle<GameCamera>& camera = GameCamera::current;
  // The side is chosen once per Enable, so the menu doesn't change sides while the camera moves.
  if (change != ContextChange::Enable || !object || !camera || !camera->Camera) return;
  const Vector3 seen = camera->Camera->WorldToViewport(object->GetTransform().Position());
  // The middle of the view is at 0.5: an object at 0.3 takes RightOffset, one at exactly 0.5
  // LeftOffset.
  const Vector2 place = seen.x < 0.5f ? RightOffset : LeftOffset;
  UIRoot->SetLocalPosition({place.x, place.y});
}
