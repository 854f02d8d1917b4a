#include "model/auction/AuctionState.h"

#include "engine/objects/Members.h"
#include "net/GameServer4X.h"
#include "protocol/Auction.h"

MEMBERS(AuctionState)

template <class Request>
void AuctionState::Send(const Request& request, Done done) {
  SetStatus(StateStatus::Requesting);
  GameServer4X::Send(request, {this, [this, done = std::move(done)](int, int status) {
                                 if (IsHandled(status)) done();
                                 SetStatus(StateStatus::Idle);
                               }});
}

void AuctionState::RequestAuctionData(const Server::RequestAuctionSearch& request, Done done) {
  Send(request, std::move(done));
}
void AuctionState::CreateAuctionEntry(const Server::RequestAuctionAdd& request, Done done) {
  Send(request, std::move(done));
}
void AuctionState::CancelSale(const Server::RequestAuctionRemove& request, Done done) {
  Send(request, std::move(done));
}
void AuctionState::CreateBid(const Server::RequestAuctionBid& request, Done done) {
  Send(request, std::move(done));
}
void AuctionState::Buyout(const Server::RequestAuctionBuyout& request, Done done) {
  Send(request, std::move(done));
}
