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
  ConfirmationDialog::ShowConfirm(Strings::AUCTION_COLLECT_TITLE, Strings::AUCTION_COLLECT_BODY,
                                  {this, collect}, {this, &AuctionAlert::EndActivation});
}

void AuctionAlert::OnEnable() {
  BuildingAlert::OnEnable();
  Listen(GiftState::_onUpdateGiftState, &AuctionAlert::Refresh);
}
