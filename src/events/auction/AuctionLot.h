#pragma once

#include <algorithm>

#include "model/cards/Monster.h"
#include "protocol/Auction.h"

/// A line of the auction house: a card that somebody sells, or one that the player could sell.
struct AuctionLot {
  AuctionLot(const Server::Auction& auction, bool playerSelling)
      : Card(New<Monster>(auction)), Auction(auction), PlayerSelling(playerSelling) {}
  explicit AuctionLot(Ref<Monster> own) : Card(std::move(own)) {}

  Ref<Monster> Card;
  Server::Auction Auction;     // empty for a card that nobody sells yet
  bool PlayerSelling = false;  // it is the player who sells it

  bool CanBeSold() const { return !Card->IsAuctionCard; }
  /// At the same price.
  bool IsSameThing(const AuctionLot& other) const {
    if (Auction.id != other.Auction.id || Auction.reserve != other.Auction.reserve) return false;
    return Auction.id || Card == other.Card;
  }
  /// More than the player has bid before.
  int LeastBid() const { return std::max(Auction.reserve, Auction.playerBid + 1); }
};
