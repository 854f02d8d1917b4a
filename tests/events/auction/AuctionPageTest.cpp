// The auction house, by touches.
#include "events/auction/AuctionPage.h"

#include "engine/language/CRCUtils.h"
#include "enums/Resources.h"
#include "events/auction/AuctionPriceDialogs.h"
#include "model/PagesTest.h"
#include "model/auction/AuctionState.h"
#include "model/cards/CardInventoryState.h"
#include "protocol/Cards.h"
#include "support/LateNews.h"
#include "ui/widgets/ServerContent.h"

namespace {

using enum GuiPageIdentifier;

// Opens the real pages and presses their widgets by path. Answers take time to come, so the tests
// wait with Until for a state before they rely on it.
class AuctionPageTest : public PagesTest {
 protected:
  static std::size_t CardsOwned() {
    return CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real).size();
  }
  static int Silver() { return PlayerState::StockOf(Resources::Silver); }
  const std::vector<Ref<AuctionLot>>& ForSale() { return The<AuctionListView>("auctions").Items(); }
  AuctionPage& House() { return The<AuctionPage>("auction_house"); }
  // The result of the search is dereferenced at once, so the auction must already have a row. Wait
  // for the list to fill before calling this.
  const AuctionEntry& Row(const std::string& auction) {
    return *The<AuctionListView>("auctions").FindView([&](const AuctionEntry& row) {
      return row.Item()->Auction.id == auction;
    });
  }
};

TEST_F(AuctionPageTest, ThePlayerSellsACardAndTakesItBack) {
  // Counted before the sale, so that the card's leaving and its return can both be measured
  // against it.
  const std::size_t owned = CardsOwned();
  OpenPage(s_menu_auction_house);
  Press("sell_tab");
  Press("to_sell/sell");
  ASSERT_TRUE(Shows(s_dialog_auction_set_reserve));
  Enter("auction_set_reserve/field", "9");
  EXPECT_FALSE(Usable("auction_set_reserve/ok")) << "the server wants 10 at least";
  Enter("auction_set_reserve/field", "40");
  Press("auction_set_reserve/ok");
  // The card leaves the inventory when it is put up, not when somebody buys it.
  EXPECT_TRUE(Until([=] { return CardsOwned() == owned - 1; }));

  Press("selling_tab");
  ASSERT_TRUE(Until([&] { return ForSale().size() == 1; }));
  EXPECT_EQ(ForSale().front()->Auction.reserve, 40);
  Press("auctions/take_back");
  // One wait covers both effects, the card's return and the emptied list, so it doesn't matter
  // which of them comes first.
  EXPECT_TRUE(Until([&] { return CardsOwned() == owned && ForSale().empty(); }));
}

TEST_F(AuctionPageTest, ThePlayerSearchesBidsAndIsRefused) {
  const int silver = Silver();
  OpenPage(s_menu_auction_house);
  Press("filters/text");
  ASSERT_TRUE(Shows(s_dialog_auction_search));
  Enter("auction_search/field", "toad");
  Press("auction_search/search");
  ASSERT_TRUE(Until([&] { return ForSale().size() == 1; }));

  Press("auctions/bid");
  ASSERT_TRUE(Shows(s_dialog_auction_bid));
  // 119 is too little and 125 is enough, so the lowest bid allowed lies between 120 and 125.
  Enter("auction_bid/field", "119");
  EXPECT_FALSE(Usable("auction_bid/ok"));
  Enter("auction_bid/field", "125");
  Press("auction_bid/ok");
  EXPECT_TRUE(Until([&] { return ForSale().size() == 1 && Row("a5").PlayerBid == 125; }));
  // A bid is paid when it is made: the whole 125 is gone while the auction still runs.
  EXPECT_EQ(Silver(), silver - 125);

  // From here the server refuses bids. The 130 entered below must cost nothing, neither the full
  // sum nor the 5 more than the former bid, so the stock stays at 125 less than at the start.
  world.game.Refuse<Server::RequestAuctionBid>();
  Press("auctions/bid");
  ASSERT_TRUE(Shows(s_dialog_auction_bid));
  EXPECT_FALSE(Usable("auction_bid/ok")) << "nothing of the former bid is left";
  Enter("auction_bid/field", "130");
  Press("auction_bid/ok");
  EXPECT_TRUE(Shows(s_dialog_general_info));
  EXPECT_EQ(Silver(), silver - 125);
}

// The auctions fill one page of 10 and one of 4. Going back from page 1 leads to page 2, and going
// on from page 2 leads to page 1.
TEST_F(AuctionPageTest, PagesLeadRoundAndFiltersToTheFirst) {
  OpenPage(s_menu_auction_house);
  ASSERT_TRUE(Until([&] { return ForSale().size() == 10; }));
  Press("pages/previous");
  ASSERT_TRUE(Until([&] { return ForSale().size() == 4; }));
  EXPECT_EQ(House().CurrentPage, 2);
  Press("pages/next");
  ASSERT_TRUE(Until([&] { return ForSale().size() == 10; }));
  EXPECT_EQ(House().CurrentPage, 1);
  Press("pages/next");
  ASSERT_TRUE(Until([&] { return ForSale().size() == 4; }));
  OpenPage(s_menu_vip);
  Press("back");
  ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == s_menu_auction_house; }));
  EXPECT_EQ(House().CurrentPage, 2) << "where the player was";
  Press("filters/rarity");
  ASSERT_TRUE(Shows(s_dialog_auction_filter));
  // Nothing is chosen in the dialog; confirming it is enough to go from page 2 back to the first.
  Press("filter/ok");
  EXPECT_TRUE(Until([&] { return ForSale().size() == 10 && House().CurrentPage == 1; }));
}

TEST_F(AuctionPageTest, EachPageBeginsAtItsFirstCard) {
  Server::UpdateInventoryState more;
  // Thirty more cards give the tab of cards to sell a second page too, which the few cards of the
  // local world would not.
  for (int i = 0; i < 30; ++i) {
    more.cardsAdded.push_back(
        {.id = "more" + std::to_string(i), .cardId = CRCUtils::GenerateInt("MireToad")});
  }
  server.Push(more);
  OpenPage(s_menu_auction_house);
  for (const auto& [tab, name] : {std::pair("all_tab", "auctions"), {"sell_tab", "to_sell"}}) {
    Press(tab);
    auto& list = The<AuctionListView>(name);
    // Page 2 is reached by the button for the next page, then page 1 by the one for the previous
    // page, so both directions are tried in both tabs.
    for (const int page : {2, 1}) {
      ASSERT_TRUE(Until([&] { return !list.Items().empty(); }));
      Frames(2);
      // Position 0 is the end of the list and 1 its beginning. Without this scroll the check below
      // would pass even if a new page kept the old position.
      list.scrollRect->SetVerticalPosition(0);
      Press(page == 2 ? "pages/next" : "pages/previous");
      ASSERT_TRUE(Until([&] { return !list.Items().empty(); }));
      Frames(2);
      EXPECT_EQ(House().CurrentPage, page);
      EXPECT_NEAR(list.scrollRect->VerticalPosition(), 1, 0.01f) << name;
    }
  }
}

TEST_F(AuctionPageTest, AnAnswerThatComesLateChangesNothingInAnotherTab) {
  // The hold must come before the page opens, so that the first tab's search is still unanswered
  // when the player changes tabs.
  world.game.Hold<Server::RequestAuctionSearch>();
  OpenPage(s_menu_auction_house);
  Press("sell_tab");
  // A reference to the list's own items, so the second count below sees whatever the late answer
  // does to them.
  const auto& cards = The<AuctionListView>("to_sell").Items();
  ASSERT_EQ(cards.size(), 5u);
  world.game.Release();
  // Waits until the answer has been taken in. Otherwise the checks below could pass merely because
  // it had not come yet.
  EXPECT_TRUE(Until([] { return AuctionState::Instance->IsUpToDate(); }));
  EXPECT_EQ(cards.size(), 5u);
  // The late answer is for two pages of auctions, so a 2 here would mean that it had reached the
  // wrong tab.
  EXPECT_EQ(House().NumberOfPages, 1);
  EXPECT_TRUE(ForSale().empty());
}

TEST_F(AuctionPageTest, EachTabShowsItsOwnAnswerAlsoWhenThatFollowsItsAcknowledgement) {
  // A named local lasts until the test ends; as a temporary it would be gone before the page
  // opens.
  const LateNews late;
  OpenPage(s_menu_auction_house);
  EXPECT_TRUE(Until([&] { return !ForSale().empty(); }));
  Press("selling_tab");
  // Waits for the word that there is nothing, as an empty list alone could also mean that the
  // answer is still on its way.
  EXPECT_TRUE(Until([&] { return *House().answer->HasNothing; }));
  EXPECT_TRUE(ForSale().empty()) << "he sells nothing";
  Press("all_tab");
  EXPECT_TRUE(Until([&] { return !ForSale().empty(); }));
  Press("selling_tab");
  // One frame only: the auctions of the other tab must be gone at once, not just when the new
  // answer comes.
  Frames(1);
  EXPECT_TRUE(ForSale().empty());
}

TEST_F(AuctionPageTest, AnAnswerThatWasLostLeavesNothingBehind) {
  bool isLost = true;
  // The flag is captured by reference, so clearing it below makes the same handler answer from
  // then on.
  world.game.On<Server::RequestAuctionSearch>([&](auto& client, const auto&) {
    if (!isLost) client.Push(Server::AuctionResult{.auctions = {{.id = "a"}}, .pageTotal = 1});
  });
  OpenPage(s_menu_auction_house);
  EXPECT_TRUE(Until([&] { return *House().answer->HasNothing; }));
  isLost = false;
  // Leaving the page and coming back makes it ask again. The earlier silence must not count as an
  // answer that is still good.
  OpenPage(s_menu_city_map);
  OpenPage(s_menu_auction_house);
  EXPECT_TRUE(Until([&] { return !ForSale().empty(); }));
}

TEST_F(AuctionPageTest, AuctionsEndBeforeThePlayersEyes) {
  // Three of the auctions end at this same moment, and they differ in their bids: none, those of
  // others, and one by the player. The fourth ends later, so time alone doesn't touch it.
  const std::int64_t end = In(20);
  world.game.On<Server::RequestAuctionSearch>([=](auto& client, const auto&) {
    client.Push(Server::AuctionResult{
        .auctions =
            {{.id = "nobody's", .reserve = 50, .endTime = end},
             {.id = "dear", .reserve = 1'000'000, .endTime = end + 60'000, .isBuyout = true},
             {.id = "others'", .reserve = 50, .endTime = end, .bids = 3},
             {.id = "own", .reserve = 50, .endTime = end, .bids = 3, .playerBid = 60}},
        .pageTotal = 1});
  });
  OpenPage(s_menu_auction_house);
  ASSERT_TRUE(Until([&] { return ForSale().size() == 4; }));
  EXPECT_TRUE(Row("nobody's").CanBid);
  // Only "dear" can be bought outright at this point, so this is its button.
  EXPECT_FALSE(Usable("auctions/buy")) << "the player has not so much silver";
  world.game.Hold<Server::RequestAuctionSearch>();  // the page asks again, too
  // No answer can come through now, so the changes below are due to the clock alone.
  Skip(21);
  ASSERT_TRUE(Until([&] { return ForSale().size() == 3; }));
  // An auction that ends without bids stays in the list and turns into an offer to buy.
  EXPECT_TRUE(Until([&] { return *Row("nobody's").IsBuyout; }));
  EXPECT_TRUE(Row("others'").CanBid);
}

TEST_F(AuctionPageTest, WhoHasNothingLeftCannotOutbidHimself) {
  world.game.On<Server::RequestAuctionSearch>([](auto& client, const auto&) {
    client.Push(Server::AuctionResult{
        .auctions = {{.id = "own", .reserve = 50, .endTime = In(60), .bids = 1, .playerBid = 60}},
        .pageTotal = 1});
  });
  OpenPage(s_menu_auction_house);
  ASSERT_TRUE(Until([&] { return ForSale().size() == 1; }));
  Press("auctions/bid");
  ASSERT_TRUE(Shows(s_dialog_auction_bid));
  // Spends the whole stock while the dialog is open, then raises the event so that the dialog
  // counts again.
  PlayerState::me->ProcessTransaction({{Resources::Silver, Silver()}});
  PlayerState::_onUpdatePlayerResources();
  // The 60 already bid can be used again in a higher bid, so with 0 silver left the maximum is 0 +
  // 60 = 60.
  EXPECT_EQ(The<AuctionSetBidDialog>("auction_bid").Maximum, 60) << "what he has bid is paid";
  Press("auction_bid/close");
  ASSERT_TRUE(Shows(None));
  // The most he could offer is 60, which is no more than his own bid, so the row no longer lets
  // him try.
  EXPECT_FALSE(Usable("auctions/bid"));
}

}  // namespace
