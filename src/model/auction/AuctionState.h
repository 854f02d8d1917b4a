#pragma once

#include "model/ServerStateBase.h"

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
  /// Hears only of requests that the server has carried out.
  using Done = Callback<void()>;

  void RequestAuctionData(const Server::RequestAuctionSearch& request, Done done = {});
  void CreateAuctionEntry(const Server::RequestAuctionAdd& request, Done done = {});
  void CancelSale(const Server::RequestAuctionRemove& request, Done done = {});
  void CreateBid(const Server::RequestAuctionBid& request, Done done = {});
  void Buyout(const Server::RequestAuctionBuyout& request, Done done = {});

 protected:
  void ResetState() override { SetStatus(StateStatus::Idle); }

 private:
  template <class Request>
  void Send(const Request& request, Done done);
};
