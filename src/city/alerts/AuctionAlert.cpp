/*
 * Tells the player of gifts with cards and, when tapped, asks whether to collect them now.
 * Agreeing opens the gift box in the inventory; no request goes to the server from here, so the
 * dialog's buttons end the activation instead of OnAnswered.
 */
#include "city/alerts/AuctionAlert.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/gifts/GiftState.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(AuctionAlert, NumAuctionsToCollect)

bool AuctionAlert::IsReady() {
  NumAuctionsToCollect = GiftState::Instance->CountGiftsWithCards();
  return NumAuctionsToCollect > 0;
}

void AuctionAlert::OnActivated() {
  const auto collect = [this] {
    MenuSystem::MoveToPage(
        {GuiPageIdentifier::s_menu_player_inventory, GiftInboxPageParameters{.OpenGiftbox = true}});
    EndActivation();
  };
  // Both choices must reach EndActivation, as Refresh does nothing while the activation lasts.
  // After declining, the cooldown that Activate began keeps the alert quiet.
  ConfirmationDialog::ShowConfirm({.headingText = Strings::AUCTION_COLLECT_TITLE,
                                   .infoText = Strings::AUCTION_COLLECT_BODY,
                                   .okAction = {this, collect},
                                   .cancelAction = {this, &AuctionAlert::EndActivation},
                                   .okText = Strings::BUTTON_COLLECT,
                                   .cancelText = Strings::BUTTON_LATER});
}

void AuctionAlert::OnEnable() {
  BuildingAlert::OnEnable();
  Listen(GiftState::_onUpdateGiftState, &AuctionAlert::Refresh);
}
