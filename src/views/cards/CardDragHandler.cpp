/*
 * Decides whether a finger moving on a card drags it or scrolls a list around it. OnDrag notes
 * where the finger went down, and Scrolls and IsReady measure from there. For the drag itself a
 * copy is made, which ShowSameCard centres and fills with the same card.
 */
#include "views/cards/CardDragHandler.h"

#include "engine/widgets/ScrollView.h"
#include "ui/gestures/TapRecogniser.h"
#include "views/cards/CardView.h"

MEMBERS(CardDragHandler, holdHint)

void CardDragHandler::OnEnable() {
  InputDragHandler::OnEnable();
  Listen(Cloned, &CardDragHandler::ShowSameCard);
  Listen(onDragBegin, [this] { ShowHint(true); });
  Listen(onDragEnd, [this] { ShowHint(false); });
}

void CardDragHandler::OnDrag(DragGesture& drag) {
  if (drag.first) grabbedAt_ = drag.start;
  // A drag that has begun goes on without asking MayBegin again.
  if (IsBeingDragged || MayBegin(drag.position)) return InputDragHandler::OnDrag(drag);
  ForgetHold();
  ShowHint(false);
}

void CardDragHandler::ShowHint(bool show) {
  if (holdHint) holdHint->SetActive(show);
}

SceneObject& CardDragHandler::InstantiateDraggingObject(Vector2 position) {
  ShowHint(false);
  return InputDragHandler::InstantiateDraggingObject(position);
}

bool CardDragHandler::Scrolls(Vector2 position) const {
  const Vector2 way = position - grabbedAt_;
  if (way == Vector2()) return false;  // nobody knows yet
  // A pull of (30, 10) is across and looks for a horizontal list; equal amounts count as vertical.
  const bool isAcross = std::abs(way.x) > std::abs(way.y);
  // Goes up through the parents, so an outer list counts where an inner one scrolls the other way.
  for (const SceneObject* at = &Object(); at; at = at->ParentObject()) {
    const auto list = at->Get<ScrollView>();
    if (list && (isAcross ? list->horizontal : list->vertical)) return true;
  }
  return false;
}

bool CardDragHandler::IsReady(Vector2 position) const {
  const bool isPulled = (position - grabbedAt_).Length() > TapRecogniser::Reach();
  return InputDragHandler::IsReady(position) || (IsHeld() && isPulled && !Scrolls(position));
}

bool CardDragHandler::MayBegin(Vector2 position) const {
  if (!dragArea || !dragAreaRoot) return false;
  const auto list = Object().GetInParents<ScrollView>();
  if (list && list->IsDragging() && Scrolls(position)) return false;
  const auto view = Object().Get<CardView>();
  return view && view->CanBeDragged();
}

void CardDragHandler::ShowSameCard(SceneObject& copy) {
  // In the middle of what follows the finger, wherever the card stands.
  RectTransform& place = *copy.GetTransform().AsRect();
  place.anchorMin = place.anchorMax = place.pivot = Vector2{0.5f, 0.5f};
  place.anchoredPosition = Vector2();
  // With both anchors in one point the size no longer follows the parent, so it is taken from this
  // card.
  place.SetSize(RectTransform::Of(*this).Size());
  CardView& view = *copy.Get<CardView>();
  view.SetItem(Object().Get<CardView>()->Item());
  view.IsSelected = true;  // it stands out
  ViewQueue::FlushAll(ViewQueue::Group::Cards);
}
