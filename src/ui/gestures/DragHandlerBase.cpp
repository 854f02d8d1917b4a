/*
 * Subscribes a widget to drags and releases while it is enabled, and keeps the time from which a
 * held finger may move it. BeginHold sets that time, ReadyAt compares it with the touch clock, and
 * a release clears it. Derived classes decide when to ask.
 */
#include "ui/gestures/DragHandlerBase.h"

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/ScreenRay.h"

MEMBERS(DragHandlerBase, timeToBeginDrag, canDrag, IsBeingDragged, onDragBegin, onDrag, onDragEnd)

void DragHandlerBase::OnEnable() {
  BaseHookRuns<DragHandlerBase, "OnEnable">();
  EnableDragHandlers();
}

void DragHandlerBase::OnDisable() {
  BaseHookRuns<DragHandlerBase, "OnDisable">();
  DisableDragHandlers();
}

void DragHandlerBase::EnableDragHandlers() {
  // A second call must not subscribe twice. `canDrag` is read only here, so clearing it later
  // doesn't stop a widget that already listens.
  if (hears_ || !canDrag) return;
  hears_ = true;
  Gestures::Drags += {this, &DragHandlerBase::OnDrag};
  Gestures::Releases += {this, &DragHandlerBase::OnEndDrag};
}

void DragHandlerBase::DisableDragHandlers() {
  hears_ = false;
  Gestures::Drags -= {this, &DragHandlerBase::OnDrag};
  Gestures::Releases -= {this, &DragHandlerBase::OnEndDrag};
}

void DragHandlerBase::OnEndDrag(const ReleaseGesture&) {
  ForgetHold();
  IsBeingDragged = false;
  onDragEnd();
}

void DragHandlerBase::BeginHold(Vector2 position) {
  if (!ActiveAndEnabled() || !Contains(position) || !IsSeenAt(position)) return;
  // Listeners hear of it at once, before the waiting time is over.
  onDragBegin();
  readyAt_ = Clock::TouchTime() + double(timeToBeginDrag);
}

bool DragHandlerBase::ReadyAt(Vector2 position) const {
  return readyAt_ && *readyAt_ <= Clock::TouchTime() && Contains(position);
}

/// Others on its page may lie over it. What lies over the whole page decides for itself what the
/// player can drag.
bool DragHandlerBase::IsSeenAt(Vector2 position) const {
  const Handle<Canvas> page = Object().GetInParents<Canvas>();
  const Handle<Graphic> seen = page ? page->GraphicAt(position) : nullptr;
  // A child of the widget counts as the widget itself; a sibling that lies on top does not.
  return !seen || &seen->Object() == &Object() || seen->GetTransform().IsBelow(GetTransform());
}

bool DragHandlerBase::Contains(Vector2 position) const {
  return Canvas::RootOf(*this) && ScreenRay(position, *this).Hits(RectTransform::Of(*this));
}
