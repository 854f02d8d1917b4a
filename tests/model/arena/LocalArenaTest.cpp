// The arena and the auction house, as the local world runs them.
#include "engine/language/CRCUtils.h"
#include "enums/AuctionSortTypes.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/arena/ArenaState.h"
#include "model/auction/AuctionState.h"
#include "model/battles/BattleLogState.h"
#include "model/cards/CardInventoryState.h"
#include "model/gifts/GiftState.h"
#include "protocol/Auction.h"

namespace {

using testing::ElementsAre;

class LocalArenaTest : public StateTest {
 protected:
  // Results are caught from the connection's event; each one replaces found, so a test has to wait
  // for the answer before reading it.
  LocalArenaTest() {
    GameServer4X::_onAuctionResultReceived +=
        {kNoOwner, [this](const Server::AuctionResult& result) { found = result; }};
  }
  static int Silver() { return Me().GetResourceCurrentAmount(Resources::Silver); }
  /// Lets the auction house answer.
  void Wait() {
    EXPECT_TRUE(Until([] { return AuctionState::Instance->IsUpToDate(); }));
  }
  Server::AuctionResult found;
};

TEST_F(LocalArenaTest, AWonContestOpensTheNextAndPays) {
  ArenaState& arena = *ArenaState::Instance;
  arena.RequestArenaCampaigns();
  EXPECT_TRUE(Until([&] { return arena.IsUpToDate(); }));
  EXPECT_EQ(arena.GetCampaigns().size(), 2u);
  EXPECT_TRUE(arena.Campaigns["heath"]->CanEnter);
  EXPECT_FALSE(arena.Campaigns["barrow"]->CanEnter);
  arena.CampaignId = "heath";
  arena.RequestArenaContests();
  EXPECT_TRUE(Until([&] { return arena.GetContests().size() == 3; }));
  EXPECT_FALSE(arena.Contests["heath2"]->CanEnter);

  arena.SelectCampaignContest("heath1", true);
  arena.SquadId = "arena";
  arena.EnterArenaCampaignContest();
  // The log ids are read anew in each poll, because they may change while the battle is being
  // fought.
  EXPECT_TRUE(Until([&] { return arena.IsPlayingBattle(arena.Contests["heath1"]->BattleLogIds); }));
  EXPECT_TRUE(arena.Contests["heath1"]->HasWon);
  EXPECT_TRUE(arena.Contests["heath2"]->CanEnter);
  // Taken after the victory, so the 100 silver are the collected reward alone.
  const int silver = Silver();
  arena.CollectCampaignContestReward("heath1");
  EXPECT_TRUE(Until([&] { return arena.Contests["heath1"]->HasClaimedLoot; }));
  EXPECT_EQ(Silver(), silver + 100);
}

TEST_F(LocalArenaTest, CardsAreFoundBoughtAndSold) {
  AuctionState& house = *AuctionState::Instance;
  const auto toad = Monsters(CRCUtils::GenerateInt("MireToad"));
  house.RequestAuctionData({.sortCategory = AuctionSortTypes::ReserveDescending});
  Wait();
  EXPECT_EQ(found.auctions.size(), 10u);
  EXPECT_EQ(found.pageTotal, 2);
  EXPECT_GT(found.auctions.at(0).reserve, found.auctions.at(1).reserve);
  house.RequestAuctionData({.monsterTypeFilters = {toad}});
  Wait();
  ASSERT_EQ(found.auctions.size(), 1u);
  // A copy, because the searches below overwrite found.
  const Server::Auction sale = found.auctions.front();

  const int silver = Silver();
  // The first bid is below the reserve and costs nothing; the third raises the second and costs
  // the difference. With a reserve of 40 the bids would be 39, 40 and 45, and 45 silver would be
  // gone, not 85.
  house.CreateBid({.auctionId = sale.id, .bid = sale.reserve - 1});
  Wait();
  house.CreateBid({.auctionId = sale.id, .bid = sale.reserve});
  Wait();
  house.CreateBid({.auctionId = sale.id, .bid = sale.reserve + 5});
  Wait();
  EXPECT_EQ(Silver(), silver - sale.reserve - 5);
  house.RequestAuctionData({.playersBids = true});
  Wait();
  EXPECT_EQ(found.auctions.at(0).playerBid, sale.reserve + 5);

  // Stays a reference, so that size() follows the inventory as cards leave and return.
  const auto& cards = CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real);
  const std::size_t owned = cards.size();
  house.CreateAuctionEntry({.cardId = "m12", .reserve = 40});
  Wait();
  EXPECT_EQ(cards.size(), owned - 1);
  // A card in a squad is not put up, which is why the listing below finds one sale and not two.
  house.CreateAuctionEntry({.cardId = "m2", .reserve = 40});  // which is in a squad
  Wait();
  house.RequestAuctionData({.playersListings = true});
  Wait();
  ASSERT_EQ(found.auctions.size(), 1u);
  // Taking the sale back returns m12, so the number of cards is the old one again.
  house.CancelSale({.auctionId = found.auctions.front().id});
  Wait();
  EXPECT_EQ(cards.size(), owned);

  const int gifts = GiftState::Instance->CountGiftsWithCards();
  // A bought card arrives as a gift, so the wait is for the gift count rather than for the auction
  // state.
  house.Buyout({.auctionId = "a1"});
  EXPECT_TRUE(Until([&] { return GiftState::Instance->CountGiftsWithCards() == gifts + 1; }));
}

}  // namespace
