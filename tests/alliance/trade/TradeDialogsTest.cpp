/*
 * Tests the trading dialogs of an alliance: telling others what the player wants, sending
 * resources to a member, and explaining what a master's bonus is worth. Tests set the rules
 * through pushed global settings, push stocks and trades, and then open a dialog and read its
 * values. Several of them hold back or refuse the server's answer to see what a dialog shows while
 * an order is open, after it has failed, or when another page has come in between. The last group
 * follows the clock, which frees sending again without news from the server.
 */
#include "alliance/trade/AllianceTradingHelpDialog.h"
#include "alliance/trade/PlayerDonateDialog.h"
#include "alliance/trade/RequestTradeResourcesDialog.h"
#include "alliance/trade/TradeWish.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Text.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/GivenOnceTest.h"
#include "model/StateTest.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/AllianceTradingHelpDialogParameters.h"
#include "net/PlayerOrder.h"
#include "protocol/Alliance.h"
#include "protocol/AllianceTrade.h"
#include "protocol/Definitions.h"
#include "protocol/Resources.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

namespace {

using enum GuiPageIdentifier;

class TradeDialogsTest : public StateTest {
 protected:
  TradeDialogsTest() { EXPECT_EQ(Load("s_gui"), ""); }

  // Pushes only the settings named here, as an update of the definitions. Values are passed as
  // text, which is the form they have in the message.
  void Set(std::vector<std::pair<GlobalSettings, const char*>> settings) {
    Server::UpdateGameDefinitions definitions;
    for (const auto& [type, value] : settings) {
      definitions.globalSettings.push_back({.type = type, .value = value});
    }
    server.Push(definitions);
  }
  void Open(const GuiPageData& page) {
    DialogSystem::ShowPage(page);
    EXPECT_TRUE(Until([&] { return DialogSystem::CurrentlyOpenPage() == page.identifier; }));
    Frames(10, 0.05);
  }
  /// Maerwyn wants so much iron, and the player has some.
  void OpenDonation(int owned, const char* mostAtOnce, int wanted, const char* arrives) {
    // Settings, stock and wishes are pushed before the dialog opens, so it starts with its final
    // limits.
    Set({{GlobalSettings::ResourcePerSend, mostAtOnce},
         {GlobalSettings::ResourceTradeRateBonus, arrives}});
    server.Push(
        Server::UpdatePlayerResources{.resources = {{.type = Resources::Iron, .amount = owned}}});
    // 100 have been received already and are added to the request, so that exactly the wanted
    // amount is still missing: for 300 wanted, 400 are requested.
    server.Push(Server::UpdateAllianceTrade{
        .trades = {{.playerId = "2",
                    .requestedResources = {
                        {.type = Resources::Iron, .requested = wanted + 100, .received = 100}}}}});
    // The donation of the previous case may still be open and has to go first.
    DialogSystem::CloseAllPages();
    Open({s_dialog_player_donate, PlayerDonateDialogParameters{"2", Resources::Iron}});
  }
  // Looked up at each call, because tests close the dialog and open it again.
  PlayerDonateDialog& Donation() { return The<PlayerDonateDialog>("donate"); }
  /// Without the bonus of a master.
  void BeOnOnesOwn() {
    // Neither of the two members holds a role, so the pushed rate alone decides how much arrives.
    server.Push(Server::AllianceInfo{
        .alliance = Server::Alliance{.allianceId = "a1",
                                     .members = {{.playerId = "1"}, {.playerId = "2"}}}});
  }
};

TEST_F(TradeDialogsTest, WhatIsWantedIsSharedOutByTheSliders) {
  Set({{GlobalSettings::MaxRequest, "1000"}});
  Open({s_dialog_trade_request});
  auto& dialog = The<RequestTradeResourcesDialog>("request");
  // The wish that the server knows has to arrive before the sliders are moved; until something
  // differs from it there is nothing to tell.
  ASSERT_TRUE(Until([this] { return The<TradeResourceView>("want_wood").Weight > 0.5f; }));
  EXPECT_FALSE(Usable("tell"));
  const auto choose = [&](const char* row, float weight) {
    The<Slider>("want_" + std::string(row) + "/part").value = weight;
  };
  // The weights add up to 2, so each of the two gets half of the 1000 that may be requested: 500,
  // or 50 percent.
  choose("wood", 1);
  choose("stone", 0);
  choose("iron", 1);
  EXPECT_EQ(The<TradeResourceView>("want_iron").RequestAmount, 500);
  EXPECT_EQ(The<TradeResourceView>("want_iron").Percent, 50);
  EXPECT_EQ(dialog.TotalRequests, 1000);
  // A sum below 1 is not stretched to the full amount: 0.5 of 1000 stays 500.
  choose("wood", 0);
  choose("iron", 0.5f);
  EXPECT_EQ(dialog.TotalRequests, 500) << "who wants little gets little";
  // These are the weights that the dialog began with, so nothing counts as selected any more.
  choose("iron", 0);
  choose("wood", 0.6f);
  choose("stone", 0.4f);
  EXPECT_FALSE(dialog.AnySelected) << "as it was";

  choose("mana", 1);
  // The record belongs to a2 and not to the player's own alliance, so it must not reset what he
  // has moved.
  server.Push(Server::AllianceInfo{.alliance = Server::Alliance{.allianceId = "a2"}});
  EXPECT_EQ(The<TradeResourceView>("want_mana").Weight, 1) << "news of another alliance";
  world.game.Refuse<Server::ChangeResourceRequests>();
  Press("tell");
  // The message carries all four resources, including iron, whose slider is at 0.
  EXPECT_EQ(server.Next<Server::ChangeResourceRequests>().requestedResources.size(), 4u);
  const auto shows = [this](GuiPageIdentifier page) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == page; });
  };
  ASSERT_TRUE(shows(s_dialog_general_info)) << "he hears so";
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(shows(s_dialog_trade_request));
  // After a refusal the order is no longer open and the sliders stay where they were, so the
  // player can try again.
  EXPECT_FALSE(dialog.Sending);
  EXPECT_EQ(The<TradeResourceView>("want_mana").Weight, 1);
}

TEST_F(TradeDialogsTest, WhatThePlayerHasMovedStaysUntilHeLeaves) {
  Open({s_dialog_trade_request});
  const auto part = [this](const char* row) { return *The<TradeResourceView>(row).Weight; };
  ASSERT_TRUE(Until([&] { return part("want_wood") > 0.5f; }));
  // Keeps the weight that came from the server, to compare with it after the dialog has been left.
  const float before = part("want_mana");
  The<Slider>("want_mana/part").value = 1;
  // Wood has not been touched, so it follows the server to 0.25, while mana keeps the position
  // that the player gave it.
  server.Push(Server::UpdateAllianceTrade{
      .trades = {
          {.playerId = "1", .requestedResources = {{.type = Resources::Wood, .weight = 0.25f}}}}});
  EXPECT_EQ(part("want_wood"), 0.25f);
  EXPECT_EQ(part("want_mana"), 1);
  // Being covered by another page doesn't count as leaving, so the moved slider survives.
  Open({s_dialog_vip_rules});
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_trade_request; }));
  EXPECT_EQ(part("want_mana"), 1) << "another dialog has covered it";
  // Closing it does count: the dialog opens again with the server's weight.
  DialogSystem::CloseAllPages();
  Open({s_dialog_trade_request});
  EXPECT_EQ(part("want_mana"), before);
}

TEST_F(TradeDialogsTest, WhoComesBackSeesThatWhatHeWantsIsOnItsWay) {
  Open({s_dialog_trade_request});
  ASSERT_TRUE(Until([this] { return The<TradeResourceView>("want_wood").Weight > 0.5f; }));
  The<Slider>("want_mana/part").value = 1;
  // The answer is held back, so the order is still open when the dialog is closed and opened
  // again.
  world.game.Hold<Server::ChangeResourceRequests>();
  Press("tell");
  DialogSystem::CloseAllPages();
  Open({s_dialog_trade_request});
  // The dialog was opened after the press, so it has to learn of the open order from elsewhere
  // than its own button.
  EXPECT_TRUE(The<RequestTradeResourcesDialog>("request").Sending);
  Open({s_dialog_vip_rules});
  world.game.Release();
  // The dialog is covered at this moment, so the test waits for the order itself and not for
  // anything on the page.
  ASSERT_TRUE(Until([] { return !PlayerOrder::Of<Server::ChangeResourceRequests>().IsOpen(); }));
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_trade_request; }));
  EXPECT_FALSE(The<RequestTradeResourcesDialog>("request").Sending) << "another dialog lay over it";
  DialogSystem::CloseAllPages();
  Open({s_dialog_trade_request});
  // This time the 1 is what the server has accepted, not a slider position that was kept.
  EXPECT_TRUE(Until([this] { return The<TradeResourceView>("want_mana").Weight == 1; }));
}

TEST_F(TradeDialogsTest, ADonationIsLimitedByThreeThings) {
  BeOnOnesOwn();
  // What is sent is the smallest of three amounts: what the player owns, what may go at once, and
  // what fills the need at the given rate. In the first row 50 percent arrive, so 300 wanted would
  // take 600; he owns 500, sends them all, and 250 arrive. The limit names the amount that
  // decided. In the last row nothing would arrive, so nothing is sent at all.
  const struct {
    int owned;
    const char* mostAtOnce;
    int wanted;
    const char* arrives;
    int sent, received;
    const char* limit;
  } cases[] = {
      {500, "1000", 300, "50", 500, 250, "You have no more Iron."},
      {5000, "1000", 10000, "100", 1000, 1000, "You can't send more at once."},
      {5000, "1000", 300, "100", 300, 300, "This member doesn't need more."},
      {5000, "1000", 0, "100", 0, 0, "This member doesn't need more."},
      {5000, "1000", 300, "0", 0, 0, "This member doesn't need more."},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.limit);
    OpenDonation(one.owned, one.mostAtOnce, one.wanted, one.arrives);
    EXPECT_EQ(Donation().DonationAmount, one.sent);
    EXPECT_EQ(Donation().ReceivedAmount, one.received);
    // The 100 come from the trade that OpenDonation pushes.
    EXPECT_EQ(Donation().MemberReceivedAmount, 100 + one.received);
    EXPECT_EQ(*Donation().LimitTooltip, one.limit);
    EXPECT_EQ(bool(Usable("send")), one.sent > 0);
  }
  // The stock of 3 is the limit here. Half of it is 1.5, which is rounded up to 2, and only the
  // last slider position counts.
  OpenDonation(3, "1000", 300, "100");
  The<Slider>("part").value = 0.2f;
  The<Slider>("part").value = 0.5f;
  EXPECT_EQ(Donation().DonationAmount, 2) << "1.5";
  EXPECT_EQ(Donation().MemberReceivedAmount, 102);
}

TEST_F(TradeDialogsTest, ADonationIsSentOnceAndStaysOpenWhenRefused) {
  BeOnOnesOwn();
  OpenDonation(500, "1000", 300, "100");
  world.game.Refuse<Server::DonateToPlayer>();
  // The second call comes while the first is still being sent, and it must not produce another
  // message.
  Donation().Donate();
  Donation().Donate();
  EXPECT_EQ(server.Next<Server::DonateToPlayer>().resources.front().amount, 300);
  ASSERT_TRUE(Until([this] { return !Donation().Sending; }));
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), s_dialog_player_donate);
  EXPECT_FALSE(world.game.Take<Server::DonateToPlayer>());
  DialogSystem::CloseAllPages(/*includeSystemDialogs=*/true);
  // Shown directly and not through Open, which would expect the page to appear; for player 5 it
  // must not.
  DialogSystem::ShowPage(
      {s_dialog_player_donate, PlayerDonateDialogParameters{"5", Resources::Iron}});
  Frames(20, 0.05);
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), None) << "is in another alliance";
}

TEST_F(TradeDialogsTest, AnAnswerClosesOnlyTheDonationThatItIsAbout) {
  OpenDonation(500, "1000", 300, "100");
  world.game.Hold<Server::DonateToPlayer>();
  Donation().Donate();
  DialogSystem::CloseAllPages();
  // The same member but another resource, so the answer that is still to come belongs to a
  // donation no longer on view.
  Open({s_dialog_player_donate, PlayerDonateDialogParameters{"2", Resources::Wood}});
  world.game.Release();
  // The count shows that the answer has been taken in. The frames after it leave time for the page
  // to close, which it must not do.
  ASSERT_TRUE(Until([] { return AllianceState::me->DonateCount > 0; }));
  Frames(20, 0.05);
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), s_dialog_player_donate);
}

TEST_F(TradeDialogsTest, AMemberCanBeSentSomethingAgainAfterAWhile) {
  MenuSystem::MoveToPage({s_menu_trading});
  auto canSend = [this] { return bool(Usable("give")); };
  ASSERT_TRUE(Until(canSend));
  Server::PlayerTrade own{.playerId = "1"};
  // Each of the three other members gets a waiting time, so that there is nobody left to send to.
  for (const char* id : {"2", "3", "4"}) {
    own.playerNextDonateTimes.push_back({.playerId = id, .time = In(600)});
  }
  server.Push(Server::UpdateAllianceTrade{.trades = {own}});
  EXPECT_TRUE(Until([&] { return !canSend(); }));
  // One second past the 600. Nothing is pushed here, so the client has to notice the end of the
  // wait by its own clock.
  Skip(601);
  EXPECT_TRUE(Until(canSend));
}

TEST_F(TradeDialogsTest, TheNextDayThePlayerCanSendSomethingAgain) {
  MenuSystem::MoveToPage({s_menu_trading});
  auto canSend = [this] { return bool(Usable("give")); };
  ASSERT_TRUE(Until(canSend));
  // Removes a request that opening the page may have caused, so that the one found later is new.
  world.game.Take<Server::RequestAllianceTrade>();
  // Read before anything is sent, so pushing it as donateCount uses up the whole day's allowance.
  const int most = TradeWish::TradesRemaining();
  server.Push(Server::UpdateAllianceTrade{
      .trades = {{.playerId = "1", .donateCount = most, .refreshTime = In(3600)}}});
  EXPECT_TRUE(Until([&] { return !canSend(); }));
  Skip(3601);
  // The full number is back as soon as the refresh time has passed, before any new trade record is
  // pushed.
  EXPECT_EQ(TradeWish::TradesRemaining(), most);
  EXPECT_TRUE(Until(canSend));
  EXPECT_TRUE(Until([this] { return bool(world.game.Take<Server::RequestAllianceTrade>()); }))
      << "others may have been sent something, too";
  // Asking again on the same day must not send a second request.
  AllianceState::Instance->EnsureAllianceTradeRequested();
  Frames(20, 0.05);
  EXPECT_FALSE(world.game.Take<Server::RequestAllianceTrade>()) << "once for that day";
}

TEST_F(TradeDialogsTest, AMasterSavesAPartOfWhatWouldBeLost) {
  // 80 percent arrive and 20 are lost. A bonus of 0.25 saves a quarter of that loss, which gives
  // the 5 percent expected below.
  Set({{GlobalSettings::ResourceTradeRateBonus, "80"}});
  server.Push(Server::AllianceInfo{
      .alliance = Server::Alliance{.allianceId = "a1",
                                   .members = {{.playerId = "1"}, {.playerId = "2"}},
                                   .tradeEfficiencyBonus = 0.25f}});
  Open({s_dialog_alliance_trading_help,
        AllianceTradingHelpDialogParameters{Me().Alliance(), AllianceMemberLevels::Trademaster}});
  auto& help = The<AllianceTradingHelpDialog>("help");
  EXPECT_EQ(*help.FormattedMyEfficiency, "80%");
  EXPECT_EQ(*help.FormattedMasterBonus, "+5%");
  // The bonus is in the alliance record, but no member holds the role, so there is no master to
  // show.
  EXPECT_FALSE(help.HasMaster);
  DialogSystem::CloseAllPages();
  Open({s_dialog_alliance_trading_help,
        AllianceTradingHelpDialogParameters{Me().Alliance(), AllianceMemberLevels::HarvestMaster,
                                            Resources::Wood}});
  EXPECT_EQ(*help.StrHeader, "Harvest of Wood");
}

TEST_F(GivenOnceTest, AGiftForAnotherMember) {
  Get(Resources::Wood, 5000);
  Get(Resources::Iron, 5000);
  // Each wish is larger than the stock of 5000, so one gift can't fulfil it and leave nothing to
  // send.
  server.Push(Server::UpdateAllianceTrade{
      .trades = {{.playerId = "2",
                  .requestedResources = {{.type = Resources::Wood, .requested = 9000},
                                         {.type = Resources::Iron, .requested = 9000}}}}});
  const auto give = [this](Resources type) {
    // The inner function runs after this one has returned, so it keeps its own copy of the
    // resource type.
    return [=, this] {
      Open({s_dialog_player_donate, PlayerDonateDialogParameters{"2", type}});
      PressIfLet("donate/send");
    };
  };
  GiveTwice<Server::DonateToPlayer>(give(Resources::Wood), give(Resources::Iron));
}

}  // namespace
