/*
 * Works out what the player can do with a lot and whether his silver is enough for it. Refresh
 * copies the lot and sets the flags, and a task that waits for the auction's end changes them once
 * more. The buttons pass the lot to the AuctionPage around the entry, and do nothing while
 * NetworkBusy is set.
 */
#include "events/auction/AuctionEntry.h"

#include "core/TimeUtils.h"
#include "enums/Resources.h"
#include "events/auction/AuctionPage.h"
#include "model/auction/AuctionState.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"

MEMBERS(AuctionEntry, Card, Reserve, Bids, PlayerBid, HasPlayerBid, StartTime, EndTime, NetworkBusy,
        CanBid, IsBuyout, PlayerSelling, CanBeSold, PlayerCanAfford, SetPrice, BuyNow, CancelSale)
MEMBERS(AuctionListView)

void AuctionEntry::OnEnable() {
  ItemView::OnEnable();
  Listen(PlayerState::_onUpdatePlayerResources, &AuctionEntry::ShowAffordable);
  Listen(AuctionState::_onStatusChanged, &AuctionEntry::ShowBusy);
  ShowBusy();
}

void AuctionEntry::ShowBusy() {
  NetworkBusy = AuctionState::Instance->Status() == StateStatus::Requesting;
}

void AuctionEntry::Refresh() {
  ItemView::Refresh();
  // Stopped before anything else, or the wait for the former lot would later act on the new one.
  ending_.Stop();
  const Ref<AuctionLot> lot = Item();
  Card = lot ? lot->Card : nullptr;
  if (!lot) return;
  const Server::Auction& auction = lot->Auction;
  Reserve = auction.reserve;
  Bids = auction.bids;
  PlayerBid = auction.playerBid;
  HasPlayerBid = auction.playerBid >= 1;
  StartTime = TimeUtils::FromUnixTime(auction.startTime);
  EndTime = TimeUtils::FromUnixTime(auction.endTime);
  PlayerSelling = lot->PlayerSelling;
  CanBeSold = lot->CanBeSold();
  // Must follow the fields above: it reads PlayerSelling and CanBeSold, and the price test reads
  // Reserve and PlayerBid.
  ShowBuyout(auction.isBuyout);
  // With three bids and none of them the player's, nothing waits for the end.
  if (!CanBeSold && (Bids == 0 || HasPlayerBid)) ending_ = StartTask(AwaitEnd());
}

void AuctionEntry::ShowBuyout(bool isBuyout) {
  const bool isOthers = !PlayerSelling && !CanBeSold;
  IsBuyout = isOthers && isBuyout;
  CanBid = isOthers && !isBuyout;
  ShowAffordable();
}

/// What he has bid before is paid already, and he pays nothing for his own cards.
void AuctionEntry::ShowAffordable() {
  // With 50 silver in stock and an earlier bid of 100, a least bid of 140 can be afforded, since
  // 150 covers it.
  const int price = CanBid && Item() ? Item()->LeastBid() : *Reserve;
  PlayerCanAfford = PlayerSelling || PlayerState::StockOf(Resources::Silver) + PlayerBid >= price;
}

/// The server decides who gets what the player has bid on. What nobody wanted can be bought.
Task AuctionEntry::AwaitEnd() {
  co_await Until([this] { return ServerTime::CurrentTime() >= *EndTime; });
  if (HasPlayerBid) {
    Object().GetInParents<AuctionListView>()->Remove(Item());
  } else {
    // For the player's own sale this leaves IsBuyout false, as ShowBuyout offers only the lots of
    // others.
    ShowBuyout(true);
  }
}

AuctionPage& AuctionEntry::Page() const { return *Object().GetInParents<AuctionPage>(); }

void AuctionEntry::SetPrice() {
  if (!NetworkBusy) Page().AskForPrice(Item());
}

void AuctionEntry::BuyNow() {
  if (!NetworkBusy && PlayerCanAfford) Page().Buyout(Item());
}

void AuctionEntry::CancelSale() {
  if (!NetworkBusy) Page().CancelSale(Item());
}

void AuctionListView::Remove(const Ref<AuctionLot>& lot) {
  std::vector<Ref<AuctionLot>> others = Items();
  std::erase(others, lot);
  SetItems(others);
}
