/*
 * Plays the opening of a card pack: its cards are turned over by swipe, by button or after a while
 * without input, and then the overlay can be left. The drawn cards come from the purchase result
 * or, in a lesson, from the inventory update; both pass through Receive and ShowDrawn to
 * ShowCards. phase_ goes from OpenPackPhase through RevealCardsPhase to CompletedDraw and,
 * together with CardsLoaded, decides what GoOn does. CardRevealed counts the cards, and CardTurned
 * notices when the last one is up.
 */
#include "store/CardDrawRevealOverlay.h"

#include <algorithm>

#include "engine/platform/Clock.h"
#include "engine/widgets/Canvas.h"
#include "engine/world/BoxCollider2D.h"
#include "enums/CardTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/cards/CardInventoryState.h"
#include "model/player/PlayerState.h"
#include "model/store/StoreBundlePurchaseCallbackParameters.h"
#include "net/GameServer4X.h"
#include "protocol/Cards.h"
#include "texts/StringTable.h"
#include "ui/gestures/GestureMonitor.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/TutorialFacts.h"
#include "views/rewards/DrawnCards.h"

MEMBERS(CardDrawRevealOverlay, cardGrid, BundleDefinition, CardsLoaded, IsOpen,
        NumberOfCardsPurchased, NumberOfCardsRevealed, CurrentResourceAmount, NextStep, GoOn,
        OpenPack)

using enum CardDrawRevealOverlay::CardDrawAnimPhase;

void CardDrawRevealOverlay::OnEnable() {
  ListenWhileOpen(DialogSystem::OnPagesUpdated, [this](auto...) { OnDialogsChanged(); });
  ListenWhileOpen(Gestures::Drags, &CardDrawRevealOverlay::OnDrag);
  ListenWhileOpen(CardInventoryState::_onUpdateInventoryState,
                  &CardDrawRevealOverlay::OnUpdateInventoryState);
  ListenWhileOpen(GameServer4X::_onStoreBundlePurchaseResultReceived,
                  &CardDrawRevealOverlay::OnStoreBundlePurchased);
}

// What is shown.

void CardDrawRevealOverlay::OnShow(const GuiPageParameters& parameters) {
  isLesson_ = TutorialFacts::InEnforcedFTUE();
  const auto* purchase = parameters.As<StoreBundlePurchaseCallbackParameters>();
  BundleDefinition = purchase ? purchase->Bundle : nullptr;
  ShowStock(purchase ? purchase->CurrencySpent() : Resources::Nothing);
  // A dialog that was open already doesn't count as covering this page; OnDialogsChanged compares
  // with it.
  dialogBehind_ = DialogSystem::CurrentlyOpenPage();
  isCovered_ = false;
  CleanUpCards();
  // Before ChangePhase, which picks the button text by it.
  CardsLoaded = false;
  ChangePhase(OpenPackPhase);
}

void CardDrawRevealOverlay::OnHide(const GuiPageParameters&) {
  StopAllTasks();
  showOnlyNewMonsterCards_ = false;
}

void CardDrawRevealOverlay::OnStoreBundlePurchased(
    const Server::StoreBundlePurchaseResult& result) {
  const Ref<StoreBundleDefinition>& pack = BundleDefinition;
  const bool isMeant = pack && result.storeBundleId == pack->storeBundleId;
  // Taken once and only for this pack; in a lesson the cards come by OnUpdateInventoryState
  // instead.
  if (!isLesson_ && !CardsLoaded && result.success && isMeant) Receive(result.cardIds);
}

void CardDrawRevealOverlay::OnUpdateInventoryState(const Server::UpdateInventoryState& update) {
  if (!isLesson_ || CardsLoaded) return;
  std::vector<std::string> ids;
  for (const Server::Card& record : update.cardsAdded) ids.push_back(record.id.value_or(""));
  Receive(ids);
}

void CardDrawRevealOverlay::Receive(const std::vector<std::string>& ids) {
  DrawnCards::OnceThere(ids, {this, [this, pack = BundleDefinition.Value()](const auto& cards) {
                                // The wait for the cards may outlast this showing, so the page
                                // must still be open, unfilled and on the pack that was current
                                // when the wait began.
                                const bool isAwaited = ParentPage().IsOpen() && !CardsLoaded;
                                if (isAwaited && pack == BundleDefinition) ShowDrawn(cards);
                              }});
}

void CardDrawRevealOverlay::ShowDrawn(std::vector<Ref<Card>> cards) {
  if (showOnlyNewMonsterCards_) {
    std::erase_if(cards,
                  [](const auto& card) { return card->GetCardType() != CardTypes::Monster; });
  }
  ShowCards(cards);
}

void CardDrawRevealOverlay::FilterCards(const std::vector<Ref<Card>>& cards) {
  // An empty selection leaves the present cards in place.
  if (!cards.empty()) ShowCards(cards);
}

void CardDrawRevealOverlay::ShowCards(const std::vector<Ref<Card>>& cards) {
  // First, because it stops all tasks, a HelpIdlePlayer from an earlier call among them, and sets
  // the counts back.
  CleanUpCards();
  cardGrid->SetItems(cards);
  MakeRoom(int(cards.size()));
  NumberOfCardsPurchased = int(cards.size());
  CardsLoaded = true;
  ShowStock(CurrentResourceAmount->Type);
  // The phase stays, but the button text depends on CardsLoaded, and the idle time starts over.
  ChangePhase(phase_);
  StartTask(HelpIdlePlayer());
}

/// In rows of which the cards are as large as the screen lets them be.
void CardDrawRevealOverlay::MakeRoom(int count) {
  constexpr Vector2 kScreen{1200, 500}, kCard{172, 228};  // with the distance to the next one
  constexpr int kFewest = 5;                              // in a full row
  float scale = 0;
  Vector2 size;
  // Tries each number of columns and keeps the one with the largest scale. With 11 cards, 5
  // columns need 3 rows, 860 by 684, and fit at 0.73; 6 need 2 rows, 1032 by 456, and fit at about
  // 1.10, which no wider grid exceeds.
  for (int columns = kFewest; columns <= std::max(count, kFewest); ++columns) {
    const int rows = (count + columns - 1) / columns;
    // At least one row, or a draw without cards would give a height of zero to divide by.
    const Vector2 needed{kCard.x * float(columns), kCard.y * float(std::max(rows, 1))};
    const float fits = std::min({1.4f, kScreen.x / needed.x, kScreen.y / needed.y});
    if (fits > scale) scale = fits, size = needed;
  }
  RectTransform& room = RectTransform::Of(*cardGrid);
  room.SetSize(size);
  room.SetLocalScale({scale, scale, 1});
}

void CardDrawRevealOverlay::ShowStock(Resources currency) {
  CurrentResourceAmount = {currency, PlayerState::StockOf(currency)};
}

void CardDrawRevealOverlay::CleanUpCards() {
  // Stopped before the grid is emptied, so no task goes on turning cards that are gone.
  StopAllTasks();
  isRevealingAll_ = false;
  cardGrid->SetItems({});
  NumberOfCardsPurchased = NumberOfCardsRevealed = 0;
}

/// The details of a card lie in front of the page, and any other message that comes now.
void CardDrawRevealOverlay::OnDialogsChanged() {
  const GuiPageIdentifier open = DialogSystem::CurrentlyOpenPage();
  isCovered_ = open != GuiPageIdentifier::None && open != dialogBehind_;
  using enum GuiPageSortOrder;
  Object().Get<Canvas>()->sortingOrder = int(isCovered_ ? MenuOverlay : DialogOverlay);
  // Closing a dialog starts the idle time over too, so cards don't turn the moment it is gone.
  touched_ = Clock::Time();
}

// What the player does.

void CardDrawRevealOverlay::ChangePhase(CardDrawAnimPhase phase) {
  phase_ = phase;
  touched_ = Clock::Time();
  IsOpen = phase != OpenPackPhase;
  NextStep = StringTable::GetString(!CardsLoaded             ? Strings::BUTTON_GO_ON
                                    : phase == OpenPackPhase ? Strings::CARDS_OPEN_PACK
                                    : phase == CompletedDraw ? Strings::BUTTON_GO_ON
                                                             : Strings::CARDS_REVEAL_ALL);
}

void CardDrawRevealOverlay::GoOn() {
  // Before the cards are there the button only leaves.
  if (!CardsLoaded || phase_ == CompletedDraw) {
    return OverlaySystem::HidePage(ParentPage().Identifier());
  }
  phase_ == OpenPackPhase ? OpenPack() : RevealAll();
}

void CardDrawRevealOverlay::OpenPack() {
  if (!CardsLoaded || phase_ != OpenPackPhase) return;
  // A draw without cards has nothing to turn and is complete at once.
  ChangePhase(NumberOfCardsPurchased > 0 ? RevealCardsPhase : CompletedDraw);
}

/// A swipe turns over what it crosses.
void CardDrawRevealOverlay::OnDrag(DragGesture& drag) {
  if (phase_ != RevealCardsPhase || isCovered_ || drag.offset == Vector2()) return;
  drag.used = true;
  touched_ = Clock::Time();
  // Goes along the drag in small steps, so that a fast swipe doesn't jump over cards.
  GestureMonitor::Walk(drag, 0.01f, {this, [](const DragGesture& step) {
                                       for (const auto& hit : BoxCollider2D::Hit(step.position)) {
                                         const auto card = hit->Object().Get<RevealableCard>();
                                         if (card) card->RevealCard();
                                       }
                                     }});
}

void CardDrawRevealOverlay::CardRevealed() {
  touched_ = Clock::Time();
  NumberOfCardsRevealed = NumberOfCardsRevealed + 1;
}

void CardDrawRevealOverlay::CardTurned() {
  // The count alone isn't enough, as a card already counted may still be turning.
  const bool areAllUp = NumberOfCardsRevealed == NumberOfCardsPurchased && CanShowCardDetails();
  if (phase_ == RevealCardsPhase && areAllUp) StartTask(Complete());
}

/// Whoever presses the button in quick succession sees them all the same.
Task CardDrawRevealOverlay::Complete() {
  constexpr float kFirstLook = 0.5f;
  // Until this is over the phase is still RevealCardsPhase, so a press on the button lands in
  // RevealAll and doesn't hide the page.
  co_await Seconds(kFirstLook);
  ChangePhase(CompletedDraw);
}

bool CardDrawRevealOverlay::CanShowCardDetails() const {
  return std::ranges::none_of(Cards(), [](const auto& card) { return card->IsTurning(); });
}

std::vector<Handle<RevealableCard>> CardDrawRevealOverlay::Cards() const {
  std::vector<Handle<RevealableCard>> cards;
  for (RevealableCard& card : cardGrid->Views()) cards.push_back(&card);
  return cards;
}

std::vector<Ref<Card>> CardDrawRevealOverlay::RevealedCards() {
  std::vector<Ref<Card>> revealed;
  for (const Handle<RevealableCard>& card : Cards()) {
    if (card->Revealed()) revealed.push_back(card->Item());
  }
  return revealed;
}

// What happens by itself.

bool CardDrawRevealOverlay::IdleFor(float seconds) const {
  // Touched at 10 with 5 seconds to wait, it is true from 15 on, but never while covered.
  return !isCovered_ && Clock::Time() >= touched_ + seconds;
}

Task CardDrawRevealOverlay::HelpIdlePlayer() {
  co_await Until([&] { return phase_ != OpenPackPhase || IdleFor(autoOpenPackTimeout); });
  OpenPack();
  co_await Until([&] { return phase_ == CompletedDraw || IdleFor(autoRevealTimeout); });
  // A run already under way is left alone, since a second RevealAll would turn all the rest at
  // once.
  if (!isRevealingAll_) RevealAll();
}

void CardDrawRevealOverlay::RevealAll() {
  if (phase_ != RevealCardsPhase) return;
  // The first call starts the slow run, and a further one turns all cards together.
  if (!std::exchange(isRevealingAll_, true)) return void(StartTask(RevealOneByOne()));
  for (const Handle<RevealableCard>& card : Cards()) card->RevealCard();
}

/// A rare card has the stage for itself.
Task CardDrawRevealOverlay::RevealOneByOne() {
  for (const Handle<RevealableCard>& card : Cards()) {
    if (!card || card->Revealed()) continue;
    // Waits for a card in motion to finish and for a dialog in front to close.
    co_await Until([&] { return CanShowCardDetails() && !isCovered_; });
    card->RevealCard();
    co_await Seconds(timeBetweenCardFlips);
  }
}
