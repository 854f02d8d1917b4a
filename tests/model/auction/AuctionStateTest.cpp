/*
 * Checks that the auction state is busy from each kind of request until its answer, whether that
 * is a refusal or an acknowledgement. The same list of requests is sent twice, first refused and
 * then accepted, and the handlers write down what they hear. A last request is left open when the
 * session ends.
 */
#include "model/auction/AuctionState.h"

#include "model/StateTest.h"
#include "protocol/Auction.h"

namespace {

using testing::ElementsAre;

class AuctionStateTest : public StateTest {
 protected:
  static AuctionState& State() { return *AuctionState::Instance; }
  /// Writes down what has become of the request.
  AckHandler Note(const std::string& what) {
    return {kNoOwner, [this, what](int, int status) {
              answers.push_back(what + (IsHandled(status) ? " done" : " refused"));
            }};
  }
  std::vector<std::string> answers;
};

TEST_F(AuctionStateTest, IsBusyUntilTheServerAnswersWhateverItSays) {
  const std::vector<std::function<void()>> requests = {
      [&] { State().RequestAuctionData({.page = 2}, Note("search")); },
      [&] { State().CreateAuctionEntry({.cardId = "m1", .reserve = 50}, Note("add")); },
      [&] { State().CancelSale({.auctionId = "a"}, Note("remove")); },
      [&] { State().CreateBid({.auctionId = "a", .bid = 60}, Note("bid")); },
      [&] { State().Buyout({.auctionId = "a"}, Note("buy out")); }};
  auto sendAll = [&] {
    for (const auto& send : requests) {
      // The state has to be busy as soon as the call returns and idle before the next request goes
      // out, so each one is tested alone.
      send();
      EXPECT_EQ(State().Status(), StateStatus::Requesting);
      EXPECT_TRUE(Until([] { return State().IsUpToDate(); }));
    }
  };
  // Each refusal is used up by one request, so the second round is not affected.
  world.game.Refuse<Server::RequestAuctionSearch>();
  world.game.Refuse<Server::RequestAuctionAdd>();
  world.game.Refuse<Server::RequestAuctionRemove>();
  world.game.Refuse<Server::RequestAuctionBid>();
  world.game.Refuse<Server::RequestAuctionBuyout>();
  sendAll();
  EXPECT_THAT(answers, ElementsAre("search refused", "add refused", "remove refused", "bid refused",
                                   "buy out refused"));
  answers.clear();
  // Reads the refused requests back: the values given by the caller must have reached the server
  // unchanged.
  EXPECT_EQ(server.Next<Server::RequestAuctionSearch>().page, 2);
  EXPECT_EQ(server.Next<Server::RequestAuctionAdd>().reserve, 50);
  EXPECT_EQ(server.Next<Server::RequestAuctionRemove>().auctionId, "a");
  EXPECT_EQ(server.Next<Server::RequestAuctionBid>().bid, 60);
  EXPECT_EQ(server.Next<Server::RequestAuctionBuyout>().auctionId, "a");

  // These handlers push no auction result; the acknowledgement alone has to end the wait.
  world.game.On<Server::RequestAuctionSearch>([](auto&, const auto&) {});
  world.game.On<Server::RequestAuctionAdd>([](auto&, const auto&) {});
  world.game.On<Server::RequestAuctionRemove>([](auto&, const auto&) {});
  world.game.On<Server::RequestAuctionBid>([](auto&, const auto&) {});
  world.game.On<Server::RequestAuctionBuyout>([](auto&, const auto&) {});
  sendAll();
  EXPECT_THAT(answers,
              ElementsAre("search done", "add done", "remove done", "bid done", "buy out done"));
  State().RequestAuctionData({});
  // No answer is awaited after the shutdown, so it must clear the open request.
  SessionEvents::_onShutdown();
  EXPECT_TRUE(State().IsUpToDate());
}

}  // namespace
