/*
 * Turns a drawn card over once and tells the page about it. A touch or swipe leads to RevealCard,
 * which starts the animation for the card's rarity; the animation's end calls RevealEnded. side_
 * goes from Down through Turning to Up, and decides whether a touch reveals the card or shows its
 * details.
 */
#include "store/RevealableCard.h"

#include "engine/animation/Animator.h"
#include "engine/world/BoxCollider2D.h"
#include "enums/Rarities.h"
#include "model/cards/CardDetailDialogParameters.h"
#include "store/CardDrawRevealOverlay.h"

MEMBERS(RevealableCard, RevealAnimator, Collider, RevealCard, RevealEnded, OnTouched)
LIST(RevealableCardListView, RevealableCard)

CardDrawRevealOverlay& RevealableCard::Page() const {
  // Dereferenced unchecked: the card must lie below a CardDrawRevealOverlay.
  return *Object().GetInParents<CardDrawRevealOverlay>();
}

/// The next card lies face down again.
void RevealableCard::OnItemChanged() {
  side_ = Side::Down;
  Collider->SetEnabled(true);
  RevealAnimator->Play("FaceDown");
}

void RevealableCard::RevealCard() {
  if (Revealed() || !Item()) return;
  // Set before the page is told, so that Revealed and IsTurning are already true when it asks.
  side_ = Side::Turning;
  Collider->SetEnabled(false);
  RevealAnimator->Play(EnumName(Rarities::Common));  // for rarities that have no state of their own
  RevealAnimator->Play(EnumName(Item()->CardRarity));
  Page().CardRevealed();
}

void RevealableCard::RevealEnded() {
  side_ = Side::Up;
  Page().CardTurned();
}

void RevealableCard::OnTouched() {
  if (!Revealed()) return RevealCard();
  if (!Page().CanShowCardDetails()) return;
  CardDetailDialogParameters{.Card = Item(),
                             .Cards = {&Page(), &CardDrawRevealOverlay::RevealedCards},
                             .IsEditable = false}
      .Show();
}
