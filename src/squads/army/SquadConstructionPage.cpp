/*
 * Runs the page on which the player arranges his squads. The shown base and the chosen squad are
 * kept as ids and looked up when needed, so they outlast new data from the server. Refresh lists
 * the bases first, then fills both lists with the same places, then works out whether the squads
 * can fight and which view has the focus. Scrolling, tabs, dropped cards and closed dialogs arrive
 * as events and lead to these steps or to CardMoves. Entering the arena is a task that waits for
 * SquadDrafts before it goes on.
 */
#include "squads/army/SquadConstructionPage.h"

#include <algorithm>

#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "engine/widgets/ScreenRay.h"
#include "engine/widgets/Toggle.h"
#include "enums/CardTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/SquadStates.h"
#include "enums/Tasks.h"
#include "model/arena/ArenaState.h"
#include "model/bases/BaseState.h"
#include "model/cards/SynthesisState.h"
#include "model/squads/SquadConstructionPageParameters.h"
#include "model/squads/SquadSelectDialogParameters.h"
#include "model/squads/SquadState.h"
#include "squads/army/CardMoves.h"
#include "squads/army/SquadConfigurator.h"
#include "squads/army/SquadDrafts.h"
#include "squads/inventory/InventoryPage.h"
#include "squads/synthesis/SynthesisPanel.h"
#include "ui/gestures/InputDropHandler.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/TutorialFacts.h"
#include "ui/scrolling/ScrollRectSnap.h"
#include "views/cards/CardDetailDialog.h"
#include "views/cards/CardView.h"
#include "views/squads/SquadView.h"

MEMBERS(SquadConstructionPage, squads, squadButtons, squadList, monsterInventoryPage,
        commanderInventoryPage, synthesisPage, monsterTab, commanderTab, favouriteTab, selectionTab,
        ShowsCommanders, BaseName, HasSeveralBases, IsArenaSquad, CanFight, IsArenaEnteringBattle,
        SynthesisIsActive, ShowsSquads, GoBack, ShowNextBase, ShowPreviousBase,
        SubmitCampaignContestSquad, ShowArenaSquadSelect)

namespace {

// The position of the first that fits, or -1. Callers must rule out -1 before they use it as an
// index.
template <class Things, class Fits>
int IndexOf(const Things& things, const Fits& fits) {
  const auto found = std::ranges::find_if(things, fits);
  return found == things.end() ? -1 : int(found - things.begin());
}

/// None for no entity, which bases without one have, too.
Ref<Base> BaseOfEntity(const std::string& id) {
  return id.empty() ? nullptr : BaseState::Instance->GetBaseFromEntity(id);
}

// An id that finds no base counts as one that can't hold squads, so OnShow shows such a squad by
// itself.
bool HoldsSquads(const std::string& baseId) {
  const Ref<Base> base = BaseState::Instance->GetBase(baseId);
  return base && base->CanHoldSquads();
}

}  // namespace

void SquadConstructionPage::OnEnable() {
  // News of squads or bases can change the places, so it needs a whole Refresh. The events bound
  // to CheckSquads bear only on whether the squads can fight, and leave the lists alone.
  ListenWhileOpen(SquadDrafts::Changed, &SquadConstructionPage::Refresh);
  ListenWhileOpen(BaseState::_onUpdateBaseStates, &SquadConstructionPage::Refresh);
  ListenWhileOpen(ArenaState::ArenaContestsUpdated, &SquadConstructionPage::CheckSquads);
  // Troops come and go, also by dialogs that tell nobody but the card.
  ListenWhileOpen(CardInventoryState::_onUpdateInventoryState, &SquadConstructionPage::CheckSquads);
  ListenWhileOpen(DialogSystem::OnPagesUpdated, &SquadConstructionPage::CheckSquads);
  ListenWhileOpen(CardDetailDialog::_onCloseCardDetailDialog,
                  &SquadConstructionPage::OnDetailsClosed);
  Listen(squadList->OnPageChanged, &SquadConstructionPage::OnSquadChosen);
  Listen(SynthesisState::Instance->IsActive, &SquadConstructionPage::OnSynthesis);

  // ShareRoom works from these four values, so a change of one of them must run it.
  Listen(std::tie(ShowsCommanders, SynthesisIsActive, monsterInventoryPage->IsWide,
                  commanderInventoryPage->IsWide),
         &SquadConstructionPage::ShareRoom);

  // A toggle also reports when it goes off. Only the tab that goes on may choose the cards, or the
  // one being left could undo the choice.
  const auto lead = [this](const Handle<Toggle>& tab, auto show) {
    Listen(tab->onValueChanged, [this, show](bool on) {
      if (on) show();
    });
  };
  lead(monsterTab, [this] { monsterInventoryPage->ShowCards(); });
  lead(favouriteTab, [this] { monsterInventoryPage->ShowFavourites(); });
  lead(selectionTab, [this] { monsterInventoryPage->ShowSelection(); });
  // Unlike the other tabs this one needs both values: going off must clear ShowsCommanders.
  Listen(commanderTab->onValueChanged, [this](bool on) { ShowsCommanders = on; });

  for (const Handle<InventoryPage>& inventory : {monsterInventoryPage, commanderInventoryPage}) {
    const Handle<InputDropHandler> area = inventory->Object().Get<InputDropHandler>();
    Listen(area->Dropped, [this, area](const SceneObject& dropped, Vector2 start) {
      TakeOut(*area, dropped, start);
    });
  }
}

void SquadConstructionPage::OnShow(const GuiPageParameters& parameters) {
  const auto* wish = parameters.As<SquadConstructionPageParameters>();
  const SquadState& state = *SquadState::Instance;
  if (state.Status() == StateStatus::None) SquadState::Instance->RequestSquadState();
  const Ref<Squad> wanted = wish ? state.Squads[wish->SquadId] : nullptr;
  // Without a wish, or if the wanted squad is gone, the one edited last comes back. If that is
  // gone too, the id is emptied and the page begins with the first place.
  const Ref<Squad> squad = wanted ? wanted : state.Squads[squadId_];
  squadId_ = squad ? squad->SquadId : "";
  if (squad) baseId_ = squad->BaseId;
  // Only a squad that was asked for can be shown by itself; one remembered from an earlier visit
  // can't. This is decided by the squad's own base, before the wish may replace baseId_ below.
  isByItself_ = wanted && (wanted->IsSpecialArenaSquad || !HoldsSquads(baseId_));
  if (selectionTab->on) monsterTab->on = true;  // what was marked on an earlier visit is forgotten
  if (wish) {
    if (const Ref<Base> base = BaseOfEntity(wish->DefaultBaseId)) baseId_ = base->ServerId;
    if (wish->CardType == CardTypes::Commander) {
      LeadToCommanders();
    } else {
      monsterTab->on = true;
    }
    monsterInventoryPage->ShowWide(false);
    commanderInventoryPage->ShowWide(false);
  }
  OnReturn(parameters);
}

void SquadConstructionPage::OnReturn(const GuiPageParameters&) {
  // OnHide may have stopped EnterArena before it could lower the flag, and
  // SubmitCampaignContestSquad would then ignore the button.
  IsArenaEnteringBattle = false;
  Refresh();
  ShowChosenSquad();
  if (!squads->Items().empty()) TutorialFacts::Happened("SquadsLoaded");
}

void SquadConstructionPage::Refresh() {
  ListBases();
  // Both lists get the same places, so an index means the same squad in each.
  const std::vector<Ref<SquadPlace>> places = Places();
  squads->SetItems(places);
  squadButtons->SetItems(places);
  CheckSquads();
  Focus(squadList->CurrentPage);
}

void SquadConstructionPage::CheckSquads() {
  const ArenaState& arena = *ArenaState::Instance;
  const Ref<ArenaContest> contest = IsArenaSquad ? arena.Contests[arena.ContestId] : nullptr;
  // Without a contest, as for squads that aren't the arena's, nothing is closed.
  const bool isClosed = contest && !contest->CanEnter;
  // Looks for one view that stands in the way. Locked places don't, so a base with nothing but
  // locked places leaves CanFight true while no contest is closed.
  CanFight = !isClosed && !squads->FindView([](const SquadConfigurator& view) {
    if (view.IsLocked) return false;
    // The state is worked out by the squad view, and must be renewed before it is read, as troops
    // may have changed since.
    view.squadView->RefreshImmediate();
    return view.squadView->State != SquadStates::Idle;
  });
}

void SquadConstructionPage::ListBases() {
  bases_ = BaseState::Instance->GetBases([](const Base& base) { return base.CanHoldSquads(); });
  StableSort(bases_, BaseState::CreationDateSort);
  const Ref<Squad> alone = SquadByItself();
  // A base that is gone or no longer holds squads gives way to the oldest or newest, whichever the
  // sorting puts first. A squad by itself needs no listed base.
  if (!alone && BaseIndex() < 0 && !bases_.empty()) baseId_ = bases_.front()->ServerId;
  const int index = alone ? -1 : BaseIndex();
  BaseName = index < 0 ? "" : bases_[std::size_t(index)]->GetName(true);
  IsArenaSquad = alone && alone->IsForArena();
  // A squad by itself counts as one more stop. With one base and such a squad the sum is 2, so the
  // player can step from it to the base.
  HasSeveralBases = !IsArenaSquad && bases_.size() + (alone ? 1 : 0) > 1;
}

int SquadConstructionPage::BaseIndex() const {
  return IndexOf(bases_, [this](const Ref<Base>& base) { return base->ServerId == baseId_; });
}

Ref<Squad> SquadConstructionPage::SquadByItself() const {
  // Also null once that squad is gone; the page then falls back to the bases.
  return isByItself_ ? SquadState::Instance->Squads[squadId_] : nullptr;
}

std::vector<Ref<SquadPlace>> SquadConstructionPage::Places() const {
  if (const Ref<Squad> alone = SquadByItself()) return {New<SquadPlace>(nullptr, alone)};
  const int index = BaseIndex();
  return index < 0 ? std::vector<Ref<SquadPlace>>() : SquadPlace::Of(bases_[std::size_t(index)]);
}

void SquadConstructionPage::ShowBase(int by) {
  const int count = int(bases_.size());
  if (count == 0) return;
  // With three bases, stepping back from index 0 gives (0 - 1 + 3) % 3 = 2. If no listed base is
  // shown, BaseIndex is -1: forward starts from -1 and reaches 0, back starts from 0 and reaches
  // 2.
  const int from = std::max(BaseIndex(), by > 0 ? -1 : 0);
  baseId_ = bases_[std::size_t((from + by + count) % count)]->ServerId;
  // The old squad isn't in the new base. With both fields reset, Places lists the base and
  // ShowChosenSquad begins with its first place.
  squadId_.clear();
  isByItself_ = false;
  Refresh();
  ShowChosenSquad();
}

void SquadConstructionPage::ShowChosenSquad() {
  const int index = IndexOf(squads->Items(), [this](const Ref<SquadPlace>& place) {
    return place->Squad && place->Squad->SquadId == squadId_;
  });
  squadList->SetStartingPage(std::max(index, 0));
  squadList->ResetPages();
  // Sets the focus itself, and so doesn't depend on OnPageChanged being raised here.
  Focus(std::max(index, 0));
}

void SquadConstructionPage::OnSquadChosen(int index) {
  Focus(index);
  // A locked place or an index beyond the items moves the focus, but the squad edited so far stays
  // the chosen one.
  const bool isKnown = index >= 0 && index < squads->GetItemCount();
  const Ref<Squad> squad = isKnown ? squads->Items()[std::size_t(index)]->Squad : nullptr;
  if (!squad || squad->SquadId == squadId_) return;
  squadId_ = squad->SquadId;
  // What it needs next. A player who looks at some of his monsters goes on with them.
  if (SynthesisIsActive) return;
  if (!squad->HasCommander()) return LeadToCommanders();
  // Only the commanders give way; favourites or the selection stay open.
  if (ShowsCommanders) monsterTab->on = true;
}

/// To those who wait for a squad; where nobody does, to those who can be hired, or else to all.
void SquadConstructionPage::LeadToCommanders() {
  using enum CommanderFilterType;
  commanderTab->on = true;
  if (InventoryQuery::HasCommanders(Hired)) {
    commanderInventoryPage->FilterCommandersHired();
  } else if (InventoryQuery::HasCommanders(Unlocked)) {
    commanderInventoryPage->FilterCommandersUnlocked();
  } else {
    commanderInventoryPage->FilterCommandersAll();
  }
}

void SquadConstructionPage::Focus(int index) {
  for (const Handle<SquadConfiguratorList>& list : {squads, squadButtons}) {
    // Number is one ahead of the index: index 0 marks the view with Number 1.
    for (SquadConfigurator& view : list->Views()) view.IsFocus = view.Number == index + 1;
  }
  // The squads themselves carry the flag too; locked places have none to set.
  for (int i = 0; i < squads->GetItemCount(); ++i) {
    if (const Ref<Squad> squad = squads->Items()[std::size_t(i)]->Squad)
      squad->IsFocus = i == index;
  }
}

/// A card that the player has dragged from a squad to the others.
void SquadConstructionPage::TakeOut(const InputDropHandler& inventory, const SceneObject& dropped,
                                    Vector2 start) {
  const Handle<CardView> view = dropped.Get<CardView>();
  // Tests where the drag began. A card that was picked up inside this inventory comes from no
  // squad, even if it also stands in one, and dropping it there again must not remove it.
  const bool wasThere = ScreenRay(start, inventory).Hits(RectTransform::Of(inventory));
  if (SynthesisIsActive || wasThere || !view || !view->Item()) return;
  const Ref<Card> card = view->Item();
  // Walks a copy: removing a card can raise SquadDrafts::Changed, and Refresh then replaces the
  // items while this call still uses the place.
  for (const Ref<SquadPlace>& place : std::vector(squads->Items())) {
    if (place->Squad && place->Squad->ContainsCard(card->InventoryId)) {
      return CardMoves::Remove(*card, *place->Squad);
    }
  }
}

/// The player may have stepped to a card of another squad.
void SquadConstructionPage::OnDetailsClosed(const Ref<Card>& card, bool inSquadView) {
  if (SynthesisIsActive || !card || !inSquadView) return;
  const int index = IndexOf(squads->Items(), [&](const Ref<SquadPlace>& place) {
    return place->Squad && place->Squad->ContainsCard(card->InventoryId);
  });
  // Nothing scrolls for a card that is in none of the squads shown here.
  if (index >= 0) squadList->SetPage(index);
}

void SquadConstructionPage::OnSynthesis(bool isActive) {
  SynthesisIsActive = isActive;
  if (isActive) monsterTab->on = true;
}

void SquadConstructionPage::ShareRoom() {
  // Only the inventory in front counts. If the other one is wide, that has no effect until its tab
  // is chosen.
  const InventoryPage& cards = *(ShowsCommanders ? commanderInventoryPage : monsterInventoryPage);
  ShowsSquads = !SynthesisIsActive && !cards.IsWide;
}

/// The question about a failed fusion passes the device's back key on.
void SquadConstructionPage::GoBack() {
  if (DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_synthesis_retry)) return;
  // While a synthesis is active, back closes it and stays on the page.
  SynthesisIsActive ? synthesisPage->Close() : MenuSystem::MoveToPreviousPage();
}

void SquadConstructionPage::SubmitCampaignContestSquad() {
  // EnterArena raises the flag first of all, so a second press can't start it twice.
  if (!IsArenaEnteringBattle) entering_ = StartTask(EnterArena());
}

/// The server must know the squad before it fights, or the one that it knows would go.
Task SquadConstructionPage::EnterArena() {
  IsArenaEnteringBattle = true;
  const SquadDrafts& drafts = *SquadDrafts::Instance;
  // Noted before the wait, since afterwards the drafts are empty in either case. WereRefused keeps
  // the result of the last sending, and without this an old refusal would stop a squad that hasn't
  // changed since.
  const bool hasChanged = !drafts.IsEmpty();
  // SquadDrafts sends by itself in its own update, so waiting is enough. Changes lost with the
  // connection go back into the drafts, and the wait goes on.
  co_await Until([&] { return drafts.IsEmpty(); });
  if (hasChanged && drafts.WereRefused()) {
    IsArenaEnteringBattle = false;
    GeneralInfoDialog::ShowDialog({Strings::MENU_ARENA, Strings::ARENA_SQUAD_REFUSED});
    co_return;
  }
  ArenaState::Instance->EnterArenaCampaignContest();
  // The flag stays up until the request is over, so that the button does nothing meanwhile.
  co_await Until([] { return !ArenaState::IsEntering(); });
  IsArenaEnteringBattle = false;
}

void SquadConstructionPage::ShowArenaSquadSelect() {
  DialogSystem::EnqueuePage({GuiPageIdentifier::s_dialog_squad_selection,
                             SquadSelectDialogParameters{.TaskType = Tasks::Arena}});
}
