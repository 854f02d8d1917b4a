/*
 * Plays through the arena pages against a simulated server: choosing a contest, fighting, watching
 * the battle and collecting the loot. The tests press buttons or push server messages and then
 * wait with Until, since answers and page changes take some frames. Some of them hold or refuse
 * requests in order to see the page between a press and its answer. What the page has chosen is
 * read through Chosen, and single contests through Find and Row.
 */
#include "enums/Resources.h"
#include "enums/SquadGridTypes.h"
#include "events/arena/ArenaCampaignContestsPage.h"
#include "events/arena/ArenaContestView.h"
#include "model/PagesTest.h"
#include "model/squads/SquadState.h"
#include "protocol/Arena.h"

namespace {

using enum GuiPageIdentifier;

class ArenaPagesTest : public PagesTest {
 protected:
  // Waits until the page is open and nothing is loading any more, then runs ten more frames. It
  // returns the result instead of asserting, so that the test itself can stop on a failure.
  bool Reaches(GuiPageIdentifier page) {
    const bool isThere = Until(
        [=] { return MenuSystem::CurrentlyOpenPage() == page && !GuiPageLoader::IsLoading(); });
    Frames(10, 0.05);
    return isThere;
  }
  /// The contests of the first campaign.
  void OpenContests() {
    MenuSystem::MoveToPage({s_menu_arena_contests, ArenaCampaignContestsPageParameters{"heath"}});
    ASSERT_TRUE(Reaches(s_menu_arena_contests));
    ASSERT_TRUE(Until([this] { return *Page().IsReady; }));
  }
  // Finds the page anew at each call, so no reference is kept across a change of pages.
  ArenaCampaignContestsPage& Page() { return The<ArenaCampaignContestsPage>("contests_page"); }
  /// It may come a frame after the state knows its contest.
  Handle<ArenaContestView> Find(const std::string& id) {
    return The<ArenaContestListView>("contests").FindView([&](const ArenaContestView& one) {
      return one.Item()->ID == id;
    });
  }
  // Needs the row to be there. Where the list may still be filling, wait for Find first.
  ArenaContestView& Row(const std::string& id) { return *Find(id); }
  // Gives an empty string while no contest is selected, so it can be compared before the page is
  // ready.
  std::string Chosen() {
    const Ref<ArenaContest> chosen = Page().SelectedContest;
    return chosen ? chosen->ID : "";
  }
};

TEST_F(ArenaPagesTest, ThePlayerFightsWatchesAndCollectsWhatHeHasWon) {
  // Taken away before the page opens, so that the fight stays barred until the squad has been
  // filled again by way of the card page.
  ArenaState::ArenaSquad()->SquadCards.Remove(SquadGridTypes::Commander);
  OpenPage(s_menu_arena_main);
  Press("arena_campaign_row");  // the other one is still closed
  ASSERT_TRUE(Reaches(s_menu_arena_contests));
  EXPECT_TRUE(Until([this] { return Chosen() == "heath1"; }));
  EXPECT_FALSE(Usable("fight")) << "nobody leads the squad";
  Press("change_squad");
  ASSERT_TRUE(Reaches(s_menu_card_inventory_page));
  Press("arena/copy");
  ASSERT_TRUE(Shows(s_dialog_squad_selection));
  Press("squad_to_send");
  Press("attack");
  // None stands for no open dialog: the attack button has to close the squad selection.
  ASSERT_TRUE(Shows(None));
  Press("back");
  ASSERT_TRUE(Reaches(s_menu_arena_contests));

  for (const std::string id : {"heath1", "heath2"}) {  // where one squad waits, and two
    // After a victory the page moves on to the next contest by itself; the test selects none.
    ASSERT_TRUE(Until([&] { return Chosen() == id; }));
    Press("fight");
    ASSERT_TRUE(Reaches(s_menu_battle_anamatic));
    EXPECT_EQ(ArenaState::Instance->Contests[id]->BattleLogIds.size(), id == "heath1" ? 1u : 2u);
    Press("to_result");
    Press("leave");
    ASSERT_TRUE(Reaches(s_menu_arena_contests));
  }
  ASSERT_TRUE(Until([this] { return Chosen() == "heath3"; }));
  // Read before the press, as the loot is added to whatever the player already has.
  const int silver = PlayerState::StockOf(Resources::Silver);
  Press("collect");
  // The press reaches the button of heath1 and selects that contest too, at once and without
  // waiting for the server.
  EXPECT_EQ(Chosen(), "heath1");
  EXPECT_TRUE(Until([=] { return PlayerState::StockOf(Resources::Silver) == silver + 100; }));
  EXPECT_TRUE(Until([this] { return Row("heath1").Item()->HasClaimedLoot; }));
  EXPECT_FALSE(Row("heath1").CanCollect);
  // Collecting from one contest must leave the loot of the other where it is.
  EXPECT_TRUE(Row("heath2").CanCollect);
}

TEST_F(ArenaPagesTest, TheWayBackLeadsOverNoBattleAlsoForWhoLeftBeforeIt) {
  OpenPage(s_menu_arena_main);
  Press("arena_campaign_row");
  ASSERT_TRUE(Reaches(s_menu_arena_contests));
  ASSERT_TRUE(Until([this] { return Chosen() == "heath1"; }));
  // Enters the contest through the state and leaves the page at once, before the battle can be
  // shown. The battle page has to come all the same, and the way back from the contests must then
  // lead to the main page and not into the battle again.
  ArenaState::Instance->EnterArenaCampaignContest();
  MenuSystem::MoveToPreviousPage();
  ASSERT_TRUE(Reaches(s_menu_battle_anamatic));
  Press("to_result");
  Press("leave");
  ASSERT_TRUE(Reaches(s_menu_arena_contests));
  Press("back");
  EXPECT_TRUE(Reaches(s_menu_arena_main));
}

TEST_F(ArenaPagesTest, OnlyTheContestsOfTheCampaignInItsOrderCount) {
  OpenContests();
  // Clears the contests and the current id before the push, so that earlier results do not mix
  // with the new ones. The place in the list becomes the sort order: the first gets 0, the second
  // 1.
  const auto push = [this](std::vector<std::pair<std::string, bool>> contests) {
    ArenaState::Instance->Contests.Clear();
    ArenaState::Instance->ContestId.clear();
    Server::ArenaContestsResult result;
    for (const auto& [id, isWon] : contests) {
      result.arenaContests.push_back(
          {.id = id, .haveWon = isWon, .sortOrder = int(result.arenaContests.size())});
    }
    server.Push(result);
    return Chosen();
  };
  // The first contest that is not won is chosen, or the last one if all are won. A list that lacks
  // a contest or has them in another order than the campaign is passed over, and the choice stays
  // at heath3 from the push before.
  EXPECT_EQ(push({{"heath1", true}, {"heath2", true}, {"heath3", false}}), "heath3");
  EXPECT_EQ(push({{"heath1", false}, {"heath2", false}}), "heath3") << "one is missing";
  EXPECT_EQ(push({{"heath2", false}, {"heath1", false}, {"heath3", false}}), "heath3");
  EXPECT_EQ(push({{"heath1", false}, {"heath2", false}, {"heath3", false}}), "heath1");
  EXPECT_EQ(push({{"heath1", true}, {"heath2", true}, {"heath3", true}}), "heath3");
}

TEST_F(ArenaPagesTest, ItOpensWhereThePlayerIsHoweverLateAnotherCampaignComes) {
  Server::ArenaCampaignDefinition brief{.id = "brief", .stageIds = {"one"}, .canEnter = true};
  Server::ArenaCampaignDefinition longer{.id = "longer", .canEnter = true};
  // The ids run from 10 to 29. With two digits each they sort as text just as they do as numbers,
  // so the comparison with "25" below marks 10 to 24 as won and leaves 25 as the first open one.
  for (int i = 10; i < 30; ++i) longer.stageIds.push_back(std::to_string(i));
  world.game.On<Server::RequestArenaCampaigns>([=](auto& client, const auto&) {
    client.Push(Server::ArenaCampaignsResult{.arenaCampaigns = {brief, longer}});
  });
  world.game.On<Server::RequestArenaContests>([](auto& client, const auto& request) {
    Server::ArenaContestsResult result;
    for (const std::string& id : request.arenaContestIds) {
      result.arenaContests.push_back({.id = id, .haveWon = id < "25"});
    }
    client.Push(result);
  });
  // Keeps back the contests of both campaigns until the second page is open, so the answer for the
  // first arrives when the player has already gone on.
  world.game.Hold<Server::RequestArenaContests>();
  for (const std::string id : {"brief", "longer"}) {
    OpenPage(s_menu_arena_main);
    ASSERT_TRUE(Until([] { return bool(ArenaState::Instance->Campaigns["longer"]); }));
    ArenaState::Instance->ShowCampaignContestsScreen(id);
    ASSERT_TRUE(Reaches(s_menu_arena_contests));
  }
  world.game.Release();
  ASSERT_TRUE(Until([this] { return Chosen() == "25"; }));
  ASSERT_TRUE(Until([this] { return bool(Find("25")); }));
  EXPECT_TRUE(Until([this] {
    // Contest 25 is the sixteenth of twenty rows. The list has to scroll for its middle to lie
    // between these heights.
    const float height = On(Row("25").Object()).y;
    return height > 120 && height < 620;
  }));
}

TEST_F(ArenaPagesTest, ThePageFollowsTheBattleAndTheSquad) {
  OpenContests();
  bool isAnswered = false;
  // The server takes the request and says nothing, which leaves the battle undecided.
  world.game.On<Server::EnterArenaCampaign>([](auto&, const auto&) {});
  Press("fight");
  GameServer4X::Send(Server::RequestArenaCampaigns(),  // is answered after it
                     {kNoOwner, [&](int, int) { isAnswered = true; }});
  EXPECT_TRUE(Until([&] { return isAnswered; }));
  EXPECT_FALSE(Usable("fight")) << "the battle is still fought";
  // A fresh list of contests, which still shows the contest as open, makes the button usable
  // again.
  ArenaState::Instance->RequestArenaContests();
  EXPECT_TRUE(Until([] { return bool(Usable("fight")); }));
  // The reset comes without any squads, so the player has none left to send.
  server.Push(Server::UpdateSquadStates{.reset = true});
  Frames(2);
  EXPECT_FALSE(Usable("fight")) << "nobody is left";
}

TEST_F(ArenaPagesTest, WhatTheServerRefusesCanBeTriedAgain) {
  OpenContests();
  EXPECT_TRUE(Page().IsValidForBattle);
  // Contests have to be won in order, and heath1 is still open.
  Row("heath2").SelectCampaignContest(true);
  EXPECT_FALSE(Page().IsValidForBattle) << "the first one comes first";
  Press("change_squad");
  ASSERT_TRUE(Reaches(s_menu_card_inventory_page));
  EXPECT_FALSE(Usable("arena/fight")) << "also where he makes up his squad";
  Press("back");
  ASSERT_TRUE(Reaches(s_menu_arena_contests));
  // The page may need some frames after the return before it is ready and has its rows, and Row
  // below relies on heath1 being there.
  ASSERT_TRUE(Until([this] { return *Page().IsReady && Find("heath1"); }));
  Row("heath1").SelectCampaignContest(true);
  // Held back so that the button can be checked before the answer comes. The refusal has to be set
  // up before the release, or the waiting request would be answered in the usual way.
  world.game.Hold<Server::EnterArenaCampaign>();
  Press("fight");
  EXPECT_FALSE(Usable("fight"));
  world.game.Refuse<Server::EnterArenaCampaign>();
  world.game.Release();
  EXPECT_TRUE(Until([this] { return *Page().IsValidForBattle; }));
  ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_general_info; }));
  DialogSystem::CloseCurrentPage();
  // Letting go of the row leaves no contest selected, and so nothing to fight for.
  Row("heath1").SelectCampaignContest(false);
  EXPECT_FALSE(Page().IsValidForBattle);

  // Marks heath1 as won, with loot, so that there is something to collect without a battle.
  server.Push(Server::ArenaContestsResult{
      .arenaContests = {{.id = "heath1", .haveWon = true, .loot = {{Resources::Wood, 1, 9}}}}});
  world.game.Hold<Server::ClaimArenaContestLoot>();
  Press("collect");
  // The loot counts as taken as soon as the button is pressed. The refusal must give it back, so
  // that the player can collect it again.
  EXPECT_FALSE(Row("heath1").LootAvailable);
  world.game.Refuse<Server::ClaimArenaContestLoot>();
  world.game.Release();
  EXPECT_TRUE(Until([this] { return *Row("heath1").CanCollect; }));
}

}  // namespace
