#include "squads/transfer/UnitTransferDragDropHandler.h"

#include "engine/objects/Members.h"
#include "model/squads/UnitTransfer.h"
#include "squads/transfer/UnitTransferPage.h"
#include "ui/gestures/InputDragHandler.h"

MEMBERS(UnitTransferDragDropHandler, OverValidSwap, OverInvalidSwap, IsChosen)

void UnitTransferDragDropHandler::OnEnable() {
  const Handle<InputDropHandler> target = Object().Get<InputDropHandler>();
  Listen(target->Covered, &UnitTransferDragDropHandler::OnCovered);
  Listen(target->Left, &UnitTransferDragDropHandler::OnLeft);
  Listen(target->Dropped, &UnitTransferDragDropHandler::OnDropped);
  Listen(Object().Get<InputDragHandler>()->Cloned, &UnitTransferDragDropHandler::OnCloned);
  const Handle<UnitTransferPage> page = Object().GetInParents<UnitTransferPage>();
  if (page) Listen(page->Chosen, &UnitTransferDragDropHandler::OnChosen);
}

Ref<Squad> UnitTransferDragDropHandler::SquadOn(const SceneObject& object) const {
  const Handle<SquadView> view = object.Get<SquadView>();
  return view ? view->Item() : nullptr;
}

void UnitTransferDragDropHandler::OnCloned(SceneObject& copy) {
  copy.Get<SquadView>()->SetItem(SquadOn(Object()));
}

void UnitTransferDragDropHandler::OnCovered(SceneObject& dragged, Vector2) {
  const Ref<Squad> own = SquadOn(Object()), other = SquadOn(dragged);
  if (!own || !other) return;
  OverValidSwap = own != other && UnitTransfer::IsValidSwap(*own, *other);
  OverInvalidSwap = !OverValidSwap;
}

void UnitTransferDragDropHandler::OnLeft() { OverValidSwap = OverInvalidSwap = false; }

void UnitTransferDragDropHandler::OnDropped(SceneObject& dragged, Vector2) {
  const Ref<Squad> own = SquadOn(Object()), other = SquadOn(dragged);
  if (own && other && own != other) UnitTransfer::SwapSquads(own, other);
}

void UnitTransferDragDropHandler::OnChosen(const Ref<Squad>& chosen) {
  IsChosen = chosen && chosen == SquadOn(Object());
}
