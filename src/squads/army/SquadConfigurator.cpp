/*
 * Joins one place of a base to its widgets and passes on what the player does there. Refresh
 * copies the place into bindable fields and hands its squad to the squad view. Dropped cards go
 * through Take to CardMoves, a new name goes to SquadDrafts, and a locked place leads to the city
 * map. The list gives its views the drag settings and the scroll view that Choose needs.
 */
#include "squads/army/SquadConfigurator.h"

#include "engine/objects/Members.h"
#include "enums/CityTiles.h"
#include "enums/CommanderStates.h"
#include "enums/GuiPageIdentifier.h"
#include "model/cards/CardDetailDialogParameters.h"
#include "model/cards/Commander.h"
#include "model/entities/CityFacts.h"
#include "model/squads/SquadState.h"
#include "squads/army/CardMoves.h"
#include "squads/army/SquadDrafts.h"
#include "squads/army/SquadDropHandler.h"
#include "ui/gestures/InputDragHandler.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "ui/scrolling/ScrollRectSnap.h"
#include "views/cards/CardView.h"
#include "views/squads/SquadView.h"
#include "views/squads/UnitRenameDialog.h"

MEMBERS(SquadConfigurator, squadView, Number, IsFocus, IsLocked, LockedLevel, BaseIsArk, Choose,
        OnSelection, SetName)
MEMBERS(SquadConfiguratorList, dragArea, dragAreaRoot, timeToBeginDrag, squadList)

namespace {

CityTiles TileThatOpens(const Base& base) {
  if (!base.IsArk()) return CityTiles::TowerOfTraining;
  int count = 0;
  switch (base.GetArkIndex(count)) {
    case 1:
      return CityTiles::ArkStationAClear;
    case 2:
      return CityTiles::ArkStationBClear;
    default:
      return CityTiles::ArkStationCClear;
  }
}

// A card that is no commander gives a null cast and so false.
bool IsForHire(const Ref<Card>& card) {
  const auto commander = RefCast<Commander>(card);
  return commander && commander->CommanderState != CommanderStates::Hired;
}

}  // namespace

void SquadConfigurator::OnEnable() {
  ItemView::OnEnable();
  for (const auto& slot : Object().GetAllInChildren<SquadDropHandler>()) {
    // The slot's type is copied into the listener, so that one Take serves all slots and still
    // knows where the card fell.
    Listen(slot->Dropped,
           [this, type = slot->GridType](SceneObject& dropped, Vector2) { Take(dropped, type); });
  }
}

void SquadConfigurator::Refresh() {
  ItemView::Refresh();
  const Ref<Squad> squad = Item() ? Item()->Squad : nullptr;
  // A view without an item counts as locked too, with level 0.
  IsLocked = !squad;
  LockedLevel = Item() ? Item()->LockedLevel : 0;
  BaseIsArk = Item() && Item()->Base && Item()->Base->IsArk();
  squadView->SetItem(squad);
  squadView->RefreshImmediate();
}

void SquadConfigurator::Take(const SceneObject& dropped, SquadGridTypes slot) {
  const Handle<CardView> view = dropped.Get<CardView>();
  const Ref<Squad> squad = Item() ? Item()->Squad : nullptr;
  if (!squad || !view || !view->Item()) return;
  // The way to have him is on his own page, and what that takes.
  if (IsForHire(view->Item())) return CardDetailDialogParameters{.Card = view->Item()}.Show();
  CardMoves::Place(*view->Item(), *squad, slot);
}

// Number counts from 1 and pages from 0, so the view with Number 3 leads to page 2.
void SquadConfigurator::Choose() { squadList->SetPage(Number - 1); }

void SquadConfigurator::OnSelection() {
  // A squad that is shown by itself has no base, and nothing to open.
  if (!Item() || !Item()->Base || Item()->Squad) return;
  MenuSystem::MoveToPage(
      {GuiPageIdentifier::s_menu_city_map, CityPageParameters{TileThatOpens(*Item()->Base)}},
      {.replaceCurrent = true, .flattenStack = true});
}

void SquadConfigurator::SetName() {
  const Ref<Squad> squad = Item() ? Item()->Squad : nullptr;
  if (!squad) return;
  // Meanwhile all squads may have been sent anew.
  const auto rename = [id = squad->SquadId](const std::string& name) {
    // Null if the squad has gone by the time the player confirms; the name is then dropped.
    const Ref<Squad> named = SquadState::Instance->Squads[id];
    if (named) SquadDrafts::Instance->Rename(*named, name);
  };
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_unit_rename,
                          UnitRenameDialogParameters{squad->Name, {kNoOwner, rename}}});
}

void SquadConfiguratorList::ViewAdded(SquadConfigurator& view) {
  view.squadList = squadList;
  // The handlers get copies, so a later change of the list's settings doesn't reach views that
  // were added before.
  for (const auto& card : view.Object().GetAllInChildren<InputDragHandler>()) {
    card->dragArea = dragArea;
    card->dragAreaRoot = dragAreaRoot;
    card->timeToBeginDrag = timeToBeginDrag;
  }
}
