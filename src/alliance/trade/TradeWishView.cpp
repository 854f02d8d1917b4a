#include "alliance/trade/TradeWishView.h"

#include <algorithm>

#include "alliance/trade/PlayerDonateDialog.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(TradeWishView, PlayerId, Received, Requested, Progress, CanDonate, MustWait, NextDonation,
        DonateResources)
LIST(TradeWishListView, TradeWishView)

void TradeWishView::Refresh() {
  ItemView::Refresh();
  const TradeWish& wish = Item();
  if (const Ref<ResourceDefinition> resource = GameDefinitions::Resources[wish.Type]) {
    PopulateLabels(resource->Labels);
    PopulateImages(resource->Images);
  }
  PlayerId = wish.PlayerId;
  Received = wish.Received;
  Requested = wish.Requested;
  Progress = float(wish.Received) / float(std::max(wish.Requested, 1));
  CanDonate = wish.CanDonate;
  MustWait = wish.NextDonation != DateTime();
  NextDonation = wish.NextDonation;
}

void TradeWishView::DonateResources() {
  if (!CanDonate) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_player_donate,
                          PlayerDonateDialogParameters{Item().PlayerId, Item().Type}});
}
