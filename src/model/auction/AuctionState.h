#pragma once

#include "model/ServerStateBase.h"
#include "net/AckHandler.h"

namespace Server {
struct RequestAuctionAdd;
struct RequestAuctionBid;
struct RequestAuctionBuyout;
struct RequestAuctionRemove;
struct RequestAuctionSearch;
}  // namespace Server

/// Asks the auction house, where players sell cards to each other. It is busy from a request to the
/// next acknowledgement; what was found comes as GameServer4X::_onAuctionResultReceived.
class AuctionState : public ServerStateBase<AuctionState> {
 public:
  void RequestAuctionData(const Server::RequestAuctionSearch& request,
                          AckHandler acknowledged = {});
  void CreateAuctionEntry(const Server::RequestAuctionAdd& request, AckHandler acknowledged = {});
  void CancelSale(const Server::RequestAuctionRemove& request, AckHandler acknowledged = {});
  void CreateBid(const Server::RequestAuctionBid& request, AckHandler acknowledged = {});
  void Buyout(const Server::RequestAuctionBuyout& request, AckHandler acknowledged = {});

 protected:
  void ResetState() override { SetStatus(StateStatus::Idle); }

 private:
  template <class Request>
  void Send(const Request& request, AckHandler acknowledged);
};
