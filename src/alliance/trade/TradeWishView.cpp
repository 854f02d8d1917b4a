/*
 * Shows one wish in a list with its progress, and opens the donation dialog for it. Refresh copies
 * the wish into the bound fields; DonateResources hands on just the member and the resource, and
 * the dialog looks up the amounts itself.
 */
#include <algorithm>

#include "alliance/trade/PlayerDonateDialog.h"
#include "alliance/trade/TradeWish.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/lists/DynamicListView.h"
#include "ui/pages/DialogSystem.h"

namespace {

/// Names the resource, and lets the player send some of it to the member who wants it.
class TradeWishView : public ItemView<TradeWish> {
 public:
  Bindable<std::string> PlayerId;
  Bindable<int> Received, Requested;
  Bindable<float> Progress;
  Bindable<bool> CanDonate;
  Bindable<bool> MustWait;  // until the player may send him something again
  Bindable<DateTime> NextDonation;

  void Refresh() override;
  void DonateResources();
};

}  // namespace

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
  // The divisor is at least 1, so a wish for 0 does not divide by zero; 250 of 1000 gives 0.25.
  Progress = float(wish.Received) / float(std::max(wish.Requested, 1));
  CanDonate = wish.CanDonate;
  // The default time means that there is nothing to wait for; TradeWish::Of also sets it for times
  // gone by.
  MustWait = wish.NextDonation != DateTime();
  NextDonation = wish.NextDonation;
}

void TradeWishView::DonateResources() {
  if (!CanDonate) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_player_donate,
                          PlayerDonateDialogParameters{Item().PlayerId, Item().Type}});
}
