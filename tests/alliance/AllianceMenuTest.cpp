// The way to the player's alliance and back, as the program has it.
#include "engine/widgets/Text.h"
#include "enums/Entities.h"
#include "model/alliance/AllianceState.h"
#include "model/entities/EntityState.h"
#include "protocol/Alliance.h"
#include "session/SessionTest.h"

namespace {

class AllianceMenuTest : public SessionTest {};

TEST_F(AllianceMenuTest, ItsPagesTakeEachOthersPlaceAndLeadBackToTheCity) {
  Start();
  ASSERT_TRUE(EntersGame());
  TapOnceThere("alliance");
  ASSERT_TRUE(Reaches(Page::s_menu_alliance_overview));
  TapOnceThere("members_tab");
  ASSERT_TRUE(Reaches(Page::s_menu_alliance_members));
  TapOnceThere("trade_tab");
  ASSERT_TRUE(Reaches(Page::s_menu_trading));
  // Player 1 is the player himself, so the trading page must give way without any touch.
  world.game.Tell(
      Server::AllianceMemberUpdate{.allianceId = "a1", .membersRemoved = {"1"}});  // expelled
  ASSERT_TRUE(Reaches(Page::s_menu_alliance_info));
  // One step leads to the city, not through overview, members and trading: these pages have
  // replaced each other instead of piling up.
  TapOnceThere("back");
  ASSERT_TRUE(Reaches(Page::s_menu_city_map));
  // The way through the building must also notice that he has no alliance now.
  EntityState::Instance->EntitiesByType[Entities::TradingPost]->JumpTo();
  TapOnceThere("trade");
  EXPECT_TRUE(Reaches(Page::s_menu_alliance_info)) << "there is nobody to trade with";
}

TEST_F(AllianceMenuTest, WhoIsExpelledOrLetInElsewhereComesBackToTheRightPage) {
  Start();
  ASSERT_TRUE(EntersGame());
  TapOnceThere("alliance");
  TapOnceThere("members_tab");
  ASSERT_TRUE(Reaches(Page::s_menu_alliance_members));
  // Covers the members page, so that the expulsion happens while another page is in front. Going
  // back must then not show the members of an alliance he has lost.
  MenuSystem::MoveToPage({Page::s_menu_vip});
  ASSERT_TRUE(Reaches(Page::s_menu_vip));
  world.game.Tell(Server::AllianceMemberUpdate{.allianceId = "a1", .membersRemoved = {"1"}});
  // Going back is tried only after the news have arrived, or the old page would still be right.
  ASSERT_TRUE(Until([] { return !AllianceState::me; }));
  TapOnceThere("back");
  EXPECT_TRUE(Reaches(Page::s_menu_alliance_info));

  MenuSystem::MoveToPage({Page::s_menu_vip});
  ASSERT_TRUE(Reaches(Page::s_menu_vip));
  // The same the other way round: now the page for players without an alliance waits beneath and
  // has to become the overview.
  world.game.Tell(Server::AllianceMemberUpdate{
      .allianceId = "a1", .membersUpdated = {{.playerId = "1", .memberRank = 4}}});
  ASSERT_TRUE(Until([] { return bool(AllianceState::me); }));
  TapOnceThere("back");
  EXPECT_TRUE(Reaches(Page::s_menu_alliance_overview)) << "they have taken him back";
  TapOnceThere("back");
  EXPECT_TRUE(Reaches(Page::s_menu_city_map));
}

TEST_F(AllianceMenuTest, MembersOfASubjugatedAllianceSeeWhoHoldsIt) {
  Start();
  ASSERT_TRUE(EntersGame());
  auto all = world.Read<Server::MultipleAllianceResult>("alliances");
  // Taken by reference, so that the change goes into the list that is sent. Only the player's
  // alliance is altered; the others are told as they were.
  for (Server::Alliance& one : all.alliances) {
    if (one.allianceId != "a1") continue;
    one.subjugator = Server::Subjugator{.subjugatorId = "a2", .isPlayer = false};
    // Lies in the past, so the time of self protection has already begun when the page opens.
    one.subjugationSelfProtectionStartTime = LocalWorld::Now() - 60'000;
  }
  world.game.Tell(all);
  TapOnceThere("alliance");
  ASSERT_TRUE(Reaches(Page::s_menu_alliance_overview));
  // The record names the holder only by its id "a2"; the page has to find the name for it.
  EXPECT_TRUE(Until([this] { return *The<Text>("holder/title").text == "Held by Mirefolk"; }));
  EXPECT_TRUE(Until([this] { return Named("free_in/words").ActiveInHierarchy(); }));
}

}  // namespace
