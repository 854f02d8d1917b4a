#include "ui/widgets/MenuDragHandler.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/Canvas.h"

MEMBERS(MenuDragHandler, dragStartPosition, dragEndPosition, contents, midpointThreshold,
        menuPageCollider, ProportionOpen, onOpened, onClosed, SetDrawerOpen)

void MenuDragHandler::OnDrag(DragGesture& drag) {
  if (drag.blocker && drag.blocker == menuPageCollider) Pull(drag);
  DragHandlerBase::OnDrag(drag);
}

void MenuDragHandler::Pull(const DragGesture& drag) {
  if (drag.first) {
    grip_ = HeightOf(drag.start) - (isOpen_ ? OpenPosition() : dragStartPosition);
    BeginHold(drag.start);
  } else if (IsBeingDragged) {
    MoveTo(HeightOf(drag.position) - grip_);
    onDrag();
  } else if (ReadyAt(drag.start)) {  // however quick the finger is
    ForgetHold();
    IsBeingDragged = true;
  }
}

void MenuDragHandler::OnEndDrag(const ReleaseGesture& release) {
  const bool wasDragged = IsBeingDragged;
  DragHandlerBase::OnEndDrag(release);
  if (wasDragged) SetDrawerOpen(HeightOf(release.position) > midpointThreshold);
}

void MenuDragHandler::SetDrawerOpen(bool open) {
  // A finger that is lifted just after it would undo what the player sees.
  if (Clock::TouchTime() < settledUntil_) return;
  settledUntil_ = Clock::TouchTime() + 0.2;
  const bool changes = std::exchange(isOpen_, open) != open;  // a short pull may come to nothing
  if (changes) (open ? onOpened : onClosed)();  // who hears it may change the contents
  MoveTo(open ? OpenPosition() : dragStartPosition);
}

float MenuDragHandler::OpenPosition() const {
  return contents ? contents->Size().y - contents->OffsetMax().y : dragEndPosition;
}

void MenuDragHandler::MoveTo(float height) {
  RectTransform& rect = RectTransform::Of(*this);
  const float open = OpenPosition();
  const float at = std::clamp(height, 0.0f, std::max(open, 0.0f));
  rect.SetOffsets({rect.OffsetMin().x, at}, rect.OffsetMax());
  const float way = open - dragStartPosition;
  ProportionOpen = way == 0 ? 0 : (at - dragStartPosition) / way;
}

float MenuDragHandler::HeightOf(Vector2 touch) const {
  const Canvas* canvas = Canvas::RootOf(*this);
  return canvas ? touch.y / canvas->PixelsPerUnit() : touch.y;
}
