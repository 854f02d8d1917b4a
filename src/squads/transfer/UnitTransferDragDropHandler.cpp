/*
 * Makes the view of a squad both source and target of a drag that swaps two squads. OnEnable ties
 * the object's drag and drop handlers, and the page's choice, to the methods here. While a squad
 * hovers, OnCovered sets one of two flags, OnLeft clears both, and OnDropped hands the pair to
 * UnitTransfer. SquadOn reads the squads from the views each time, so none is kept here.
 */
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "model/squads/Squad.h"
#include "model/squads/UnitTransfer.h"
#include "squads/transfer/UnitTransferPage.h"
#include "ui/gestures/InputDragHandler.h"

namespace {

/// Lets a squad of the transfer page be dragged onto another, and shows what would come of it.
class UnitTransferDragDropHandler : public Component {
 public:
  Bindable<bool> OverValidSwap, OverInvalidSwap;  // another one is over this
  Bindable<bool> IsChosen;                        // the player has touched it

 protected:
  void OnEnable() override;

 private:
  Ref<Squad> SquadOn(const SceneObject& object) const;
  void OnCloned(SceneObject& copy);
  void OnCovered(SceneObject& dragged, Vector2);
  void OnLeft();
  void OnDropped(SceneObject& dragged, Vector2);
  void OnChosen(const Ref<Squad>& chosen);
};

}  // namespace

MEMBERS(UnitTransferDragDropHandler, OverValidSwap, OverInvalidSwap, IsChosen)

void UnitTransferDragDropHandler::OnEnable() {
  const Handle<InputDropHandler> target = Object().Get<InputDropHandler>();
  Listen(target->Covered, &UnitTransferDragDropHandler::OnCovered);
  Listen(target->Left, &UnitTransferDragDropHandler::OnLeft);
  Listen(target->Dropped, &UnitTransferDragDropHandler::OnDropped);
  Listen(Object().Get<InputDragHandler>()->Cloned, &UnitTransferDragDropHandler::OnCloned);
  const Handle<UnitTransferPage> page = Object().GetInParents<UnitTransferPage>();
  // Without such a page above it there is no choice to follow, and IsChosen keeps its value.
  if (page) Listen(page->Chosen, &UnitTransferDragDropHandler::OnChosen);
}

Ref<Squad> UnitTransferDragDropHandler::SquadOn(const SceneObject& object) const {
  const Handle<SquadView> view = object.Get<SquadView>();
  return view ? view->Item() : nullptr;
}

void UnitTransferDragDropHandler::OnCloned(SceneObject& copy) {
  // The copy needs the squad too, so that SquadOn can read it from there.
  copy.Get<SquadView>()->SetItem(SquadOn(Object()));
}

void UnitTransferDragDropHandler::OnCovered(SceneObject& dragged, Vector2) {
  const Ref<Squad> own = SquadOn(Object()), other = SquadOn(dragged);
  if (!own || !other) return;
  OverValidSwap = own != other && UnitTransfer::IsValidSwap(*own, *other);
  // A squad over itself counts as invalid, so exactly one of the two flags is set.
  OverInvalidSwap = !OverValidSwap;
}

void UnitTransferDragDropHandler::OnLeft() { OverValidSwap = OverInvalidSwap = false; }

void UnitTransferDragDropHandler::OnDropped(SceneObject& dragged, Vector2) {
  const Ref<Squad> own = SquadOn(Object()), other = SquadOn(dragged);
  if (own && other && own != other) UnitTransfer::SwapSquads(own, other);
}

void UnitTransferDragDropHandler::OnChosen(const Ref<Squad>& chosen) {
  // Without the null check an empty view would count as chosen whenever nothing is.
  IsChosen = chosen && chosen == SquadOn(Object());
}
