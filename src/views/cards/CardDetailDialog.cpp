/*
 * Runs the page for a single card. The parameters supply the card and the list to step through;
 * FindNeighbours locates the card in that list, and Show puts the chosen one into m_cardView. When
 * that view reports a refresh, the monster and commander fields are worked out again from its
 * item, so the bound values follow the card. Changes to the inventory rebuild the list while the
 * page is open. Bookmarking takes two steps: BookmarkCard asks for a snapshot and
 * SnapshotCardCompleted offers it for saving.
 */
#include "views/cards/CardDetailDialog.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/CardTypes.h"
#include "enums/CommanderStates.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/ResearchPageParameters.h"
#include "model/map/BookmarkState.h"
#include "model/player/PlayerState.h"
#include "model/store/SpendGate.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Snapshots.h"
#include "texts/StringTable.h"
#include "ui/formatting/TimeFormatting.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "views/cards/CardView.h"

MEMBERS(CardDetailDialog, m_cardView, HasNeighbours, IsEditable, RaceAndCost, IsTired, Rest,
        Obstacles, CommanderPointsCurrent, CommanderPointsMax, IsLocked, CanHire, CanRelease,
        IsReleasing, QuickReleasePrice, ImproveSkills, Release, QuickRelease, NextCard, PrevCard,
        BookmarkCard)

Global<Event<const Ref<Card>&, bool>> CardDetailDialog::_onCloseCardDetailDialog;

namespace {

/// Cards that are only shown have other ids in every list.
bool IsSame(const Card& a, const Card& b) {
  // One fake card is enough to rule out inventory ids; the pair is then compared by UniqueCardId
  // and card type.
  const bool isFake = a.IsFake || b.IsFake;
  return isFake ? a.UniqueCardId == b.UniqueCardId && a.GetCardType() == b.GetCardType()
                : a.InventoryId == b.InventoryId;
}

/// Who was only for hire has a card of his own once he serves.
Ref<Card> Present(const Ref<Card>& card) {
  // Only a fake commander that is no snapshot is looked up; a snapshot is returned as it is, even
  // if the player owns a commander of that type.
  const Ref<Commander> offered =
      card->IsFake && !card->IsSnapshot ? RefCast<Commander>(card) : nullptr;
  const Ref<Card> hired =
      offered ? CardInventoryState::Instance->GetCommanderByType(offered->CardId()) : nullptr;
  return hired ? hired : card;
}

/// What keeps a monster from being sacrificed, sold or fused.
Strings ObstacleOf(const CardView& monster) {
  using enum Strings;
  if (monster.IsInSquad) {
    return monster.CanSynthesis ? CARDS_NONE_FIT_INFO : FUSION_NEEDS_OTHER_IN_SQUAD;
  }
  return monster.CanSynthesis ? NONE : FUSION_NEEDS_OTHER;
}

}  // namespace

void CardDetailDialog::OnEnable() {
  ListenWhileOpen(CardInventoryState::_onUpdateInventoryState, &CardDetailDialog::FindNeighbours);
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &CardDetailDialog::RefreshCommander);
  Listen(GameServer4X::_onSnapshotCardResult, &CardDetailDialog::SnapshotCardCompleted);
  // Both run whatever kind of card is shown, so each must cope with an item of the other kind.
  Listen(m_cardView->_onRefreshed, &CardDetailDialog::RefreshMonster);
  Listen(m_cardView->_onRefreshed, &CardDetailDialog::RefreshCommander);
}

void CardDetailDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<CardDetailDialogParameters>();
  if (!given || !given->Card) return;
  parameters_ = parameters;
  IsEditable = given->IsEditable;
  m_cardView->SetInSquadView(given->InSquadView);
  m_cardView->SetItem(Present(given->Card));
  // Needs the item set above, as it returns at once without one.
  FindNeighbours();
  ViewQueue::FlushAll(ViewQueue::Group::Cards);
}

void CardDetailDialog::OnHide(const GuiPageParameters& parameters) {
  auto* given = parameters.As<CardDetailDialogParameters>();
  const Ref<Card> card = m_cardView->Item();
  m_cardView->SetItem({});
  cards_.clear();
  // A snapshot that arrives after closing then finds nothing to share and opens no prompt.
  toShare_ = {};
  if (!given || !card) return;
  given->Card = card;  // who was hired here has got another one, with which the page comes back
  // Those who hear it find the page gone.
  CoroutineUtils::OnNextFrame({kNoOwner, [card, inSquadView = given->InSquadView] {
                                 _onCloseCardDetailDialog(card, inSquadView);
                               }});
}

void CardDetailDialog::FindNeighbours() {
  const auto* given = parameters_.As<CardDetailDialogParameters>();
  if (!given || !m_cardView->Item()) return;
  const Ref<Card> card = Present(m_cardView->Item());
  // An inventory update may have turned an offer into a hired commander, so the item is replaced
  // before it is searched for.
  m_cardView->SetItem(card);
  cards_ = given->Cards();
  NumCards = int(cards_.size());
  HasNeighbours = cards_.size() > 1;
  // The same object is preferred; IsSame is the fallback for a list that holds other objects for
  // the same cards.
  auto found = std::ranges::find(cards_, card);
  if (found == cards_.end()) {
    found = std::ranges::find_if(cards_, [&](const auto& one) { return IsSame(*one, *card); });
  }
  // A card that is no longer in the list stays on show, and CardIndex keeps its old place for
  // Step.
  if (found != cards_.end()) Show(int(found - cards_.begin()));
}

void CardDetailDialog::Step(int by) {
  // Also keeps the modulo below from dividing by zero.
  if (!HasNeighbours) return;
  // Where a card has left the list, the next one stands in its place.
  const bool isListed = std::ranges::count(cards_, m_cardView->Item()) > 0;
  // Adding NumCards keeps the sum from going negative: from index 0 of 5, a step back gives (0 - 1
  // + 5) % 5 = 4. If the card at index 2 has gone, a step forward adds 0 and shows the new card at
  // 2, while a step back shows 1.
  Show((CardIndex + (isListed || by < 0 ? by : 0) + NumCards) % NumCards);
}

void CardDetailDialog::Show(int index) {
  CardIndex = index;
  const Ref<Card>& card = cards_.at(std::size_t(index));
  parameters_.As<CardDetailDialogParameters>()->Card = card;
  m_cardView->SetItem(card);
  ViewQueue::FlushAll(ViewQueue::Group::Cards);
}

void CardDetailDialog::RefreshMonster() {
  const Ref<MonsterTypeDefinition> race = GameDefinitions::MonsterTypes[m_cardView->MonsterType];
  RaceAndCost = race ? Format(StringTable::GetString(Strings::CARD_RACE_AND_COST),
                              definitions::GetString(race->Labels, LabelTypes::Name),
                              *m_cardView->Stats[Stats::Cost])
                     : "";
  Obstacles = StringTable::GetString(ObstacleOf(*m_cardView));
  ShowRest();
}

void CardDetailDialog::OnUpdate() {
  // Counts down only while tired; the first update past the end clears IsTired and ends the work
  // until the next refresh of the card view.
  if (IsTired) ShowRest();
}

void CardDetailDialog::ShowRest() {
  const TimeSpan left = *m_cardView->StaminaMaxTime - ServerTime::CurrentTime();
  IsTired = m_cardView->Item() && !m_cardView->IsFake && left > TimeSpan();
  Rest = Format(StringTable::GetString(Strings::CARD_RESTED_IN),
                TimeFormatting::LocaliseDuration(left));
}

void CardDetailDialog::RefreshCommander() {
  const Ref<ResourceDefinition> points = GameDefinitions::Resources[Resources::CommanderPoints];
  CommanderPointsCurrent = PlayerState::me->GetResourceCurrentAmount(Resources::CommanderPoints);
  CommanderPointsMax = points ? points->maxAmount : 0;
  const auto commander = RefCast<Commander>(m_cardView->Item());
  const CommanderStates state = commander ? commander->CommanderState : CommanderStates();
  IsLocked = commander && !commander->IsSnapshot && commander->IsLocked();
  IsReleasing = state == CommanderStates::Releasing;
  CanRelease =
      state == CommanderStates::Hired && m_cardView->CanReleaseCommander && !commander->IsInSquad();
  // The difference is what is left to spend: with a maximum of 10 and a current amount of 7, 3
  // points are passed as what he may cost.
  CanHire = commander && !commander->IsSnapshot && commander->Definition() &&
            CardInventoryState::CanAffordCommander(*commander->Definition(),
                                                   CommanderPointsMax - CommanderPointsCurrent);
}

void CardDetailDialog::ImproveSkills() {
  const Ref<Monster> monster = RefCast<Monster>(m_cardView->Item());
  if (!monster || monster->IsFake) return;
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_synthesis_research, ResearchPageParameters{.Card = monster}});
}

/// Whatever the page shows when the player has answered, it is about him.
void CardDetailDialog::Release() {
  const auto commander = RefCast<Commander>(m_cardView->Item());
  if (!commander) return;
  ConfirmationDialog::ShowConfirm(
      {.headingText = Strings::MENU_ARE_YOU_SURE,
       .infoText = {Strings::HERO_CAPTIVE_RELEASE_PROMPT_BODY,
                    {*m_cardView->Labels[LabelTypes::Name]}},
       .okAction = {kNoOwner, [commander] { commander->Release(false); }},
       .okText = Strings::BUTTON_LET_GO,
       .cancelText = Strings::BUTTON_KEEP});
}

void CardDetailDialog::QuickRelease() {
  const auto commander = RefCast<Commander>(m_cardView->Item());
  if (!commander) return;
  // A reference that yields no amount counts as 0 gold. The callback holds the commander itself,
  // so stepping to another card in between doesn't change who is released.
  SpendGate::CanAffordOrPromptForGold(
      {QuickReleasePrice.Get<ResourceAmount>().value_or(ResourceAmount::Gold(0))},
      m_cardView->Labels[LabelTypes::Name], {kNoOwner, [commander] { commander->Release(true); }});
}

void CardDetailDialog::BookmarkCard() {
  const Ref<Card> card = m_cardView->Item();
  if (!card || card->IsFake) return;
  // Set before the request goes out, since it marks the result as wanted here; the callback drops
  // it again when the request isn't handled.
  toShare_ = card;
  const auto answered = [this](int, int status) {
    if (!IsHandled(status)) toShare_ = {};
  };
  BookmarkState::Instance->SnapshotCard(card->InventoryId, {this, answered});
}

void CardDetailDialog::SnapshotCardCompleted(const Server::SnapshotCardResult& result) {
  // Taking it out at once lets one request lead to one prompt at most; a result that nobody here
  // waits for is ignored.
  const Ref<Card> card = std::exchange(toShare_, {});
  if (!card) return;
  BookmarkState::Instance->PromptAddBookmark(
      New<BookmarkDataTypeCard>(result.cardSnapshotHash.value_or(""), card->GetCardType()),
      definitions::GetString(card->Labels, LabelTypes::Name));
}
