#pragma once

#include "city/alerts/BuildingAlert.h"

/// Cards that the player won in auctions wait in his gifts.
class AuctionAlert : public BuildingAlert {
 public:
  Bindable<int> NumAuctionsToCollect;

 protected:
  bool IsReady() override;
  void OnActivated() override;
  void OnEnable() override;
};
