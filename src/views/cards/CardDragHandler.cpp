#include "views/cards/CardDragHandler.h"

#include "engine/widgets/ScrollView.h"
#include "views/cards/CardView.h"

MEMBERS(CardDragHandler, holdHint)

void CardDragHandler::OnEnable() {
  InputDragHandler::OnEnable();
  Listen(Cloned, &CardDragHandler::ShowSameCard);
  Listen(onDragBegin, [this] { ShowHint(true); });
  Listen(onDragEnd, [this] { ShowHint(false); });
}

void CardDragHandler::OnDrag(DragGesture& drag) {
  if (IsBeingDragged || MayBegin()) return InputDragHandler::OnDrag(drag);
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

bool CardDragHandler::MayBegin() const {
  if (!dragArea || !dragAreaRoot) return false;
  const auto list = Object().GetInParents<ScrollView>();
  if (list && list->IsDragging()) return false;
  const auto view = Object().Get<CardView>();
  return view && view->CanBeDragged();
}

void CardDragHandler::ShowSameCard(SceneObject& copy) {
  // In the middle of what follows the finger, wherever the card stands.
  RectTransform& place = *copy.GetTransform().AsRect();
  place.anchorMin = place.anchorMax = place.pivot = Vector2{0.5f, 0.5f};
  place.anchoredPosition = Vector2();
  place.SetSize(RectTransform::Of(*this).Size());
  CardView& view = *copy.Get<CardView>();
  view.SetItem(Object().Get<CardView>()->Item());
  view.IsSelected = true;  // it stands out
  ViewQueue::FlushAll(ViewQueue::Group::Cards);
}
