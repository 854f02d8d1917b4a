#include "ui/scrolling/ScrollRectSelection.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/ScrollView.h"
#include "ui/scrolling/ScrollRectSnap.h"

MEMBERS(ScrollRectSelection, scrollRect, Activate)

void ScrollRectSelection::OnCreate() {
  if (!scrollRect) scrollRect = Object().Get<ScrollView>();
}

void ScrollRectSelection::Select(SceneObject& object) {
  const Transform& wanted = object.GetTransform();
  const Transform& entries = *scrollRect->content;
  for (int i = 0; i < entries.ChildCount(); ++i) {
    const Transform& entry = entries.Child(i);
    if (&entry != &wanted && !wanted.IsBelow(entry) && !entry.IsBelow(wanted)) continue;
    const Handle<ScrollRectSnap> snap = scrollRect->Object().Get<ScrollRectSnap>();
    const std::optional<int> number = snap ? snap->PageOf(entry) : i;
    if (number) Activate(*number);
    return;
  }
}

void ScrollRectSelection::Activate(int entry) {
  if (Handle<ScrollRectSnap> snap = scrollRect->Object().Get<ScrollRectSnap>()) {
    return snap->SetPage(entry);
  }
  if (entry < 0 || entry >= scrollRect->content->ChildCount()) return;
  StopAllTasks();
  StartTask(Centre(entry));
}

Task ScrollRectSelection::Centre(int entry) {
  const RectTransform& content = *scrollRect->content;
  const RectTransform& wanted = *content.Child(entry).AsRect();
  const Rect whole = content.LocalRect();
  const Vector2 room = RectTransform::Of(*scrollRect).Size();
  const Vector2 middle = (content.LocalToWorld().Inverse() * wanted.LocalToWorld())
                             .Point(wanted.LocalRect().Centre())
                             .XY();
  auto along = [](float before, float hidden) {
    return hidden > 0 ? std::clamp(before / hidden, 0.0f, 1.0f) : 0;
  };
  const Vector2 hidden = whole.Size() - room;
  const Vector2 from = scrollRect->NormalisedPosition();
  Vector2 to = from;
  if (scrollRect->horizontal) to.x = along(middle.x - whole.Min().x - room.x / 2, hidden.x);
  if (scrollRect->vertical) to.y = 1 - along(whole.Max().y - middle.y - room.y / 2, hidden.y);
  for (float passed = 0; passed < 1; passed += Clock::DeltaTime()) {
    scrollRect->SetNormalisedPosition(Vector2::Lerp(from, to, passed));
    co_await NextFrame();
    if (!scrollRect || scrollRect->IsDragging()) co_return;
  }
  scrollRect->SetNormalisedPosition(to);
}
