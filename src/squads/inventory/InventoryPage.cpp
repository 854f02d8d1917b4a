/*
 * Fills a grid with the player's monsters or commanders and carries out what is done with them:
 * filtering, sorting, looking at details, selecting, offering to another caller and giving up. The
 * state is one query plus the selected cards; most actions change these and then call Refresh,
 * which runs the query, updates the bound values and hands the result to the grid. As the grid
 * shows a view, Prepare fits it to the current mode, and OnTapped uses the same mode to decide
 * what a tap means. OnCreate has to fix the card type first, since the query and the saving
 * handlers depend on it.
 */
#include "squads/inventory/InventoryPage.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/widgets/ScrollView.h"
#include "enums/CardTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/cards/CardDetailDialogParameters.h"
#include "saving/PropertyStore.h"
#include "squads/army/SquadDrafts.h"
#include "squads/inventory/InventoryListView.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "views/cards/CardDetailDialog.h"
#include "views/cards/CardDragHandler.h"
#include "views/cards/SacrificeQuestion.h"
#include "views/skills/UnitSortingDialog.h"

MEMBERS(InventoryListView)
MEMBERS(InventoryPage, cardType, cards, CardDragArea, CardDragAreaRoot, InventoryTimeToBeginDrag,
        CardCount, View, IsCommanders, CanSelectCards, selectedCardCount, FilterName, OrderName,
        Nothing, NothingHint, OffersCards, IsWide, CanWiden, CanNarrow, ShowCards, ShowFavourites,
        ShowSelection, Refresh, Widen, Narrow, FilterCommandersAll, FilterCommandersUnlocked,
        FilterCommandersHired, SortCommandersByRarity, SortCommandersByLevel, SortCommandersByCost,
        OpenSortingDialog, SetFavourites, DiscardSelection)

namespace {

constexpr auto kReal = CardInventoryState::Group::Real;

Strings NameOf(CommanderFilterType filter) {
  return filter == CommanderFilterType::All        ? Strings::MENU_ALL
         : filter == CommanderFilterType::Unlocked ? Strings::COMMANDERS_TO_HIRE
                                                   : Strings::COMMANDERS_HIRED;
}

Strings NameOf(CommanderSortType order) {
  return order == CommanderSortType::Level  ? Strings::SORT_BY_LEVEL
         : order == CommanderSortType::Cost ? Strings::SORT_BY_COST
                                            : Strings::SORT_BY_RARITY;
}

/// Where the commanders are that this list doesn't show.
Strings WhereOthersAre(CommanderFilterType filter) {
  using enum CommanderFilterType;
  using enum Strings;
  // HasCommanders runs a fresh query without view or offer, so the hint speaks of all commanders
  // under the other filter, not just of favourites. With Hired chosen and nobody in either list,
  // both tests fail and the answer is COMMANDERS_ALL_SERVE.
  if (filter == Hired && InventoryQuery::HasCommanders(Unlocked)) return COMMANDERS_NONE_INFO;
  if (filter == Unlocked && InventoryQuery::HasCommanders(Hired)) return COMMANDERS_NONE_TO_HIRE;
  return filter == All ? CARDS_NONE_INFO : COMMANDERS_ALL_SERVE;
}

/// Why there is no card, and what leads to others.
std::pair<Strings, Strings> Nothing(bool offersCards, const InventoryQuery& query) {
  using enum Strings;
  // An offer is tested first because its own condition may have emptied the grid, whatever the
  // card type.
  if (offersCards) return {CARDS_NONE_FIT, CARDS_NONE_FIT_INFO};
  if (query.Type != CardTypes::Commander) return {CARDS_NONE, CARDS_NONE_INFO};
  return {COMMANDERS_NONE, WhereOthersAre(query.CommanderFilter)};
}

}  // namespace

void InventoryPage::OnCreate() {
  // This has to precede the copy into the query, or the query would search with the unset type.
  if (cardType == CardTypes()) cardType = CardTypes::Monster;
  query_.Type = cardType;
  IsCommanders = cardType == CardTypes::Commander;
  // What stays the same for a view is set once, as it is added; what depends on the mode is left
  // to Prepare.
  cards->Added += {this, [this](CardView& view) {
                     view._onSelected += {this, &InventoryPage::OnTapped};
                     CardDragHandler& drag = *view.Object().Get<CardDragHandler>();
                     drag.dragArea = CardDragArea;
                     drag.dragAreaRoot = CardDragAreaRoot;
                     drag.timeToBeginDrag = InventoryTimeToBeginDrag;
                   }};
  cards->Shows += {this, &InventoryPage::Prepare};
  // Only the order of monsters is stored. A page of commanders stays out, or it would write its
  // own unused order under the same keys.
  if (IsCommanders) return;
  PropertyStore::AddSaveHandler({this, &InventoryPage::Save});
  PropertyStore::AddLoadHandler({this, &InventoryPage::Load});
}

void InventoryPage::OnEnable() {
  Listen(CardInventoryState::_onUpdateInventoryState, &InventoryPage::Refresh);
  Listen(SquadDrafts::Changed, &InventoryPage::Refresh);
  Listen(CardDetailDialog::_onCloseCardDetailDialog, &InventoryPage::OnDetailsClosed);
  RefreshWidth();
  // Refresh does nothing while the page is inactive, so whatever changed in that time is caught up
  // with here.
  Refresh();
}

void InventoryPage::Show(InventoryViews view) {
  // The comparison needs the old view, so it comes before the assignment. Choosing the same view
  // again keeps the scroll position.
  if (View != view) ScrollToTop();
  View = query_.View = view;
  CanSelectCards = view == InventoryViews::Selection;
  RefreshWidth();
  Select({});
  Refresh();
}

void InventoryPage::ShowWide(bool wide) {
  isWide_ = wide;
  RefreshWidth();
  Refresh();
}

void InventoryPage::RefreshWidth() {
  // While cards are offered or selected, the width is not the player's to choose, but isWide_ is
  // kept. If it is true when an offer begins, IsWide turns false, and StopOffering brings the wide
  // grid back.
  const bool canChoose = !OffersCards && !CanSelectCards;
  CanWiden = canChoose && !isWide_;
  CanNarrow = canChoose && isWide_;
  IsWide = !OffersCards && (isWide_ || CanSelectCards);
}

void InventoryPage::Refresh() {
  if (!ActiveAndEnabled()) return;
  const CardInventoryState& owned = *CardInventoryState::Instance;
  // This counts the whole group, whereas CardCount has only what the query lets through: with 12
  // owned and 7 found, they read 12 and 7.
  CardsOwned =
      int(IsCommanders ? owned.GetCommanders(kReal).size() : owned.GetMonsters(kReal).size());
  const std::vector<Ref<Card>> found = query_.Find();
  CardCount = int(found.size());
  FilterName = StringTable::GetString(NameOf(query_.CommanderFilter));
  OrderName = StringTable::GetString(NameOf(query_.CommanderOrder));
  // The colons are needed, since the member Nothing hides the function of that name here.
  const auto [nothing, hint] = ::Nothing(OffersCards, query_);
  Nothing = StringTable::GetString(nothing);
  NothingHint = StringTable::GetString(hint);
  // Selected cards that the query no longer finds drop out, so that no action reaches a card that
  // isn't in the grid. With A, B and C selected and only A and C found, two remain. It comes
  // before SetItems because Prepare reads the selection.
  std::vector<Ref<Card>> selected = selected_;
  std::erase_if(selected, [&](const Ref<Card>& card) { return !std::ranges::count(found, card); });
  Select(selected);
  cards->SetItems(found);
}

void InventoryPage::OfferCards(const Callback<bool(const Card&)>& accepts, const Ref<Card>& taken) {
  // Show refreshes the width and the cards, and both depend on the offer, so its three parts are
  // set first.
  OffersCards = true;
  query_.Accepts = accepts;
  taken_ = taken;
  Show(InventoryViews::Cards);
}

void InventoryPage::StopOffering() {
  OffersCards = false;
  query_.Accepts = {};
  taken_ = {};
  RefreshWidth();
  Refresh();
}

void InventoryPage::FilterCommanders(CommanderFilterType filter) {
  query_.CommanderFilter = filter;
  ScrollToTop();
  Refresh();
}

void InventoryPage::SortCommanders(CommanderSortType order) {
  // The old order is compared before it is replaced. Starting from Rarity, Level gives false,
  // Level again true, a third time false, and Cost after that false again.
  query_.CommandersDescend = order == query_.CommanderOrder && !query_.CommandersDescend;
  query_.CommanderOrder = order;
  ScrollToTop();
  Refresh();
}

void InventoryPage::OpenSortingDialog() {
  // The dialog gets a copy, so changes made in it reach the query only through SortMonsters.
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_units_sorting,
       UnitSortingDialogParameters{.sortParams = New<MonsterSortParams>(query_.MonsterOrder),
                                   .sortingCallback = {this, &InventoryPage::SortMonsters}}});
}

void InventoryPage::SortMonsters(const MonsterSortParams& order) {
  query_.MonsterOrder = order;
  PropertyStore::Save();
  ScrollToTop();
  Refresh();
}

/// Other cards come first now: those that the player looks for.
void InventoryPage::ScrollToTop() {
  if (cards->scrollRect) cards->scrollRect->ResetScroll();  // none before it is first seen
}

void InventoryPage::Save(PropertyList& list) const {
  const MonsterSortParams& order = query_.MonsterOrder;
  // Load looks for these same keys. One that is changed here alone would no longer be read back.
  list.AddProperty("monster_sort_1st_type", order.Sort1stType);
  list.AddProperty("monster_sort_1st_decending", order.Sort1stDecending);
  list.AddProperty("monster_sort_2nd_type", order.Sort2ndType);
  list.AddProperty("monster_sort_2nd_decending", order.Sort2ndDecending);
  list.AddProperty("monster_sort_3rd_type", order.Sort3rdType);
  list.AddProperty("monster_sort_3rd_decending", order.Sort3rdDecending);
}

void InventoryPage::Load(const PropertyList& list, bool) {
  MonsterSortParams& order = query_.MonsterOrder;
  order.Sort1stType = list.AsEnum("monster_sort_1st_type", order.Sort1stType);
  order.Sort1stDecending = list.AsBool("monster_sort_1st_decending", order.Sort1stDecending);
  order.Sort2ndType = list.AsEnum("monster_sort_2nd_type", order.Sort2ndType);
  order.Sort2ndDecending = list.AsBool("monster_sort_2nd_decending", order.Sort2ndDecending);
  order.Sort3rdType = list.AsEnum("monster_sort_3rd_type", order.Sort3rdType);
  order.Sort3rdDecending = list.AsBool("monster_sort_3rd_decending", order.Sort3rdDecending);
}

void InventoryPage::Prepare(CardView& view) {
  const Ref<Card>& card = view.Item();
  view.selectionType =
      CanSelectCards ? CardView::SelectionType::Select : CardView::SelectionType::ShowInfo;
  view.DisableDialogs = true;   // OnTapped opens those that lead from one card to the next
  view.CanConfigure = !IsWide;  // no squad is in sight
  const bool showsService = query_.CommanderFilter == CommanderFilterType::All;
  // The view is drawn again only if the flag has really changed, as exchange returns the former
  // value.
  if (std::exchange(view.ShowsService, showsService) != showsService) view.Refresh();
  // The test for a card comes first: taken_ is null while nothing is offered, and a view without a
  // card would match it.
  view.IsSelected = card && (card == taken_ || std::ranges::count(selected_, card) > 0);
}

void InventoryPage::OnTapped(CardView& view) {
  const Ref<Card> card = view.Item();
  if (!card || card->NetworkBusy) return;
  if (OffersCards) return Taken(card);
  if (!CanSelectCards) {
    tapped_ = card;
    return ShowDetails(card);
  }
  std::vector<Ref<Card>> selected = selected_;
  // Removing the card before adding it keeps it from standing there twice. The view's own mark
  // decides: with A and B selected, tapping B leaves A if the mark is now off.
  std::erase(selected, card);
  if (view.IsSelected) selected.push_back(card);
  Select(selected);
}

void InventoryPage::ShowDetails(const Ref<Card>& card) {
  // The dialog gets a function instead of a list, so each call runs the query anew and reflects
  // changes made meanwhile.
  CardDetailDialogParameters{.Card = card, .Cards = {this, &InventoryPage::ShownCards}}.Show();
}

/// The grid follows to the card that the player has stepped to.
void InventoryPage::OnDetailsClosed(const Ref<Card>& card, bool inSquadView) {
  // It is cleared however the dialog ends. Details that were opened other than by a tap here leave
  // it empty, and the grid then stays where it is.
  const Ref<Card> tapped = std::exchange(tapped_, {});
  if (inSquadView || !tapped || card == tapped) return;
  cards->ScrollTo([&](const Ref<Card>& one) { return one == card; });
}

void InventoryPage::Select(const std::vector<Ref<Card>>& cards) {
  selected_ = cards;
  selectedCardCount = int(cards.size());
}

void InventoryPage::SetFavourites() {
  for (const Ref<Card>& card : selected_) card->SetFavourite(true);
  // The selection view leaves out favourites, so these cards vanish from it with the Refresh
  // below.
  Select({});
  Refresh();
}

void InventoryPage::DiscardSelection() {
  std::vector<Ref<Card>> cards = selected_;
  // Cards that already wait for the server are left out: of three selected with one busy, the
  // question is about two. The answer acts on this copy, even if the selection changes in between.
  std::erase_if(cards, [](const Ref<Card>& card) { return *card->NetworkBusy; });
  if (cards.empty()) return;
  AskToSacrifice(cards, {this, [this, cards] { Discard(cards); }});
}

void InventoryPage::Discard(const std::vector<Ref<Card>>& cards) {
  std::vector<std::string> ids;
  for (const Ref<Card>& card : cards) {
    // Each mark set here is taken back in OnDiscarded, which therefore gets the same list of
    // cards, not just their ids.
    card->NetworkUpdateRequested();
    ids.push_back(card->InventoryId);
  }
  Select({});
  cardsBusy = true;
  discarding_.emplace();
  CardInventoryState::Instance->RequestDiscardCards(
      ids, {this, [this, cards](bool success) { OnDiscarded(cards, success); }});
  Refresh();
}

void InventoryPage::OnDiscarded(const std::vector<Ref<Card>>& cards, bool success) {
  // Marks, spinner and busy flag are undone whether or not the server agreed; only the message
  // about souls needs success.
  for (const Ref<Card>& card : cards) card->NetworkUpdateReceived();
  discarding_.reset();
  cardsBusy = false;
  Refresh();
  if (success) TellGainedSouls(cards);
}
