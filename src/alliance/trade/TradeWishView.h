#pragma once

#include "alliance/trade/TradeWish.h"
#include "ui/lists/DynamicListView.h"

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
