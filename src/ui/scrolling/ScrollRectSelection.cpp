/*
 * Turns an object or a number into an entry and leaves the movement to others: a ScrollRectSnap on
 * the scroll view if there is one, otherwise the view's own glide or, for numbers, a list that has
 * onlyVisible set.
 */
#include "ui/scrolling/ScrollRectSelection.h"

#include "engine/objects/Members.h"
#include "engine/widgets/ScrollView.h"
#include "ui/lists/DynamicListViewBase.h"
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
    if (!snap) return scrollRect->GlideTo(entry.AsRect());
    // A hidden entry has no page, so the view stays where it is.
    if (const std::optional<int> page = snap->PageOf(entry)) snap->SetPage(*page);
    return;
  }
}

void ScrollRectSelection::Activate(int entry) {
  if (Handle<ScrollRectSnap> snap = scrollRect->Object().Get<ScrollRectSnap>()) {
    return snap->SetPage(entry);
  }
  const auto list = scrollRect->Object().Get<DynamicListViewBase>();
  // Asked before the range check, since such a list takes the number itself instead of a child of
  // the content.
  if (list && list->onlyVisible) return list->ScrollTo(entry);
  if (entry < 0 || entry >= scrollRect->content->ChildCount()) return;
  scrollRect->GlideTo(scrollRect->content->Child(entry).AsRect());
}
