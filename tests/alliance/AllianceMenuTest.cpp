// The way to the player's alliance and back, as the program has it.
#include "model/alliance/AllianceState.h"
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
  world.game.Tell(
      Server::AllianceMemberUpdate{.allianceId = "a1", .membersRemoved = {"1"}});  // expelled
  ASSERT_TRUE(Reaches(Page::s_menu_alliance_info));
  ASSERT_TRUE(Until([] { return !DialogSystem::Empty(); })) << "he is told to find another one";
  DialogSystem::CloseAllPages();
  TapOnceThere("back");
  EXPECT_TRUE(Reaches(Page::s_menu_city_map));
}

}  // namespace
