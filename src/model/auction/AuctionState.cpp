/*
 * Sends the auction requests, all by the same path: the state turns to Requesting, the request
 * goes out, and its acknowledgement makes the state idle again before the caller hears of it. The
 * public methods differ only in the type of request they take.
 */
#include "model/auction/AuctionState.h"

#include "engine/objects/Members.h"
#include "net/GameServer4X.h"
#include "protocol/Auction.h"

MEMBERS(AuctionState)

template <class Request>
void AuctionState::Send(const Request& request, AckHandler acknowledged) {
  SetStatus(StateStatus::Requesting);
  GameServer4X::Send(request, {this, [this, acknowledged](int messageId, int status) {
                                 // Idle comes first, so that a handler which sends the next
                                 // request at once leaves the state at Requesting rather than
                                 // having it overwritten.
                                 SetStatus(StateStatus::Idle);
                                 acknowledged(messageId, status);
                               }});
}

void AuctionState::RequestAuctionData(const Server::RequestAuctionSearch& request,
                                      AckHandler acknowledged) {
  Send(request, std::move(acknowledged));
}
void AuctionState::CreateAuctionEntry(const Server::RequestAuctionAdd& request,
                                      AckHandler acknowledged) {
  Send(request, std::move(acknowledged));
}
void AuctionState::CancelSale(const Server::RequestAuctionRemove& request,
                              AckHandler acknowledged) {
  Send(request, std::move(acknowledged));
}
void AuctionState::CreateBid(const Server::RequestAuctionBid& request, AckHandler acknowledged) {
  Send(request, std::move(acknowledged));
}
void AuctionState::Buyout(const Server::RequestAuctionBuyout& request, AckHandler acknowledged) {
  Send(request, std::move(acknowledged));
}
