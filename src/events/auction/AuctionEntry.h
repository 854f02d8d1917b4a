#pragma once

#include "events/auction/AuctionLot.h"
#include "ui/lists/DynamicListView.h"

class AuctionPage;

/// An auction, or a card that the player could sell, with the one thing that he can do about it. It
/// stands in an AuctionPage.
class AuctionEntry : public ItemView<Ref<AuctionLot>> {
 public:
  Bindable<Ref<::Card>> Card;
  Bindable<int> Reserve;  // the lowest price
  Bindable<int> Bids, PlayerBid;
  Bindable<bool> HasPlayerBid;
  Bindable<DateTime> StartTime, EndTime;
  Bindable<bool> NetworkBusy;  // the auction house is working on something

  // What he can do: one of these at a time.
  Bindable<bool> CanBid, IsBuyout, PlayerSelling, CanBeSold;
  Bindable<bool> PlayerCanAfford;  // the lowest price, or a higher bid than his last

  void Refresh() override;

  // For buttons.
  /// Asks for the price: of a bid, or for the player's own card.
  void SetPrice();
  void BuyNow();
  void CancelSale();

 protected:
  void OnEnable() override;

 private:
  AuctionPage& Page() const;
  void ShowBuyout(bool isBuyout);
  void ShowAffordable();
  void ShowBusy();
  Task AwaitEnd();

  TaskHandle ending_;
};

class AuctionListView : public DynamicListView<AuctionEntry> {
 public:
  void Remove(const Ref<AuctionLot>& lot);
};
