/*
 * Walks through the player profile and power breakdown dialogs by pressing named buttons, with a
 * simulated server behind them. A test opens a profile through PlayerState, waits until the view
 * carries the wanted id, and then presses tabs or buttons. Server handlers are swapped for silent
 * or refusing ones where a test needs an answer to be late, partial or negative, and this must
 * happen before the request goes out.
 */
#include "views/players/PlayerPage.h"

#include "enums/Stats.h"
#include "model/PagesTest.h"
#include "model/alliance/AllianceState.h"
#include "model/player/MessengerPageParameters.h"
#include "protocol/Alliance.h"
#include "protocol/Profile.h"
#include "protocol/Rankings.h"
#include "protocol/Store.h"
#include "ui/widgets/ServerContent.h"
#include "ui/widgets/SubPages.h"
#include "views/players/LocalPlayerStateView.h"
#include "views/players/PlayerView.h"

namespace {

using enum GuiPageIdentifier;

class PlayerPageTest : public PagesTest {
 protected:
  // Waits for the id as well as the dialog, since a dialog on screen may not hold the wanted
  // player yet. A failed ASSERT here leaves this helper, not the test that called it.
  void Open(const std::string& playerId) {
    PlayerState::Instance->ShowPlayerProfile(playerId);
    ASSERT_TRUE(Shows(s_dialog_player_profile));
    ASSERT_TRUE(Until([&] { return *The<PlayerView>("profile").PlayerId == playerId; }));
  }
};

TEST_F(PlayerPageTest, OneProfileLeadsToTheNextAndOutAgain) {
  Open("7");  // whom the player holds
  EXPECT_FALSE(Usable("manage_tab"));
  Press("deeds_tab");
  Press("details_tab");
  Press("holder");
  ASSERT_TRUE(Until([&] { return *The<PlayerView>("profile").PlayerId == "1"; }));
  // Following the holder changes the player within the open dialog; a second page on the stack
  // would have to be closed separately.
  EXPECT_EQ(DialogSystem::PageCount(), 1);
  EXPECT_FALSE(Usable("message"));

  Press("vassals_tab");
  EXPECT_TRUE(Until([] { return bool(Usable("vassal_row")); }));
  // Asking for the profile that is already open must not throw the player back to the first tab.
  PlayerState::Instance->ShowPlayerProfile("1");
  Frames(5, 0.05);
  EXPECT_EQ(The<SubPages>("profile").Current, int(PlayerPage::PlayerPageTypes::Vassals));
}

TEST_F(PlayerPageTest, MakesRoomForTheReportsAboutSomebody) {
  Open("7");
  Press("profile/reports");
  EXPECT_TRUE(DialogSystem::Empty());
}

TEST_F(PlayerPageTest, TellsWhenSomebodyCannotBeInvited) {
  world.game.Refuse<Server::InviteToAlliance>();
  Open("8");
  Press("profile/invite");
  Press("buttons/ok");
  EXPECT_TRUE(Shows(s_dialog_general_info));
}

TEST_F(PlayerPageTest, InvitesSomebodyOnce) {
  Open("8");
  Press("profile/invite");
  Press("buttons/ok");
  ASSERT_TRUE(Shows(None));
  // The dialog closes independently of the alliance's data. Without this wait the profile could be
  // reopened before the request is known, with its invite button still usable.
  ASSERT_TRUE(Until([] { return AllianceState::me->Alliance()->HasJoinRequest("8"); }));
  Open("8");
  EXPECT_FALSE(Usable("profile/invite"));
}

TEST_F(PlayerPageTest, OnlyWhatTheServerHasToldIsAmongTheDeeds) {
  // The empty handler swallows the request, so the pushed message is the sole source of deeds. A
  // told value of 0 still counts as told and shows its row; the untold one stays hidden.
  world.game.On<Server::RequestPlayerStats>([](auto&, const auto&) {});
  Open("7");
  server.Push(Server::UpdatePlayerStats{
      .playerId = "7", .playerStats = {{.statType = Stats::TilesCaptured, .value = 0}}});
  Press("deeds_tab");
  EXPECT_TRUE(Named("deeds/land").ActiveInHierarchy());
  EXPECT_FALSE(Named("deeds/won").ActiveInHierarchy());
}

TEST_F(PlayerPageTest, ThePowerOfOneIsNeverShownAsThatOfAnother) {
  const auto shows = [this] { return Named("breakdown/player").ActiveInHierarchy(); };
  PlayerState::Instance->ShowPowerBreakdown("1");
  ASSERT_TRUE(Shows(s_dialog_power_breakdown));
  EXPECT_TRUE(Until(shows));
  world.game.On<Server::RequestPlayerPowerBreakdown>([](auto&, const auto&) {});  // tells later
  PlayerState::Instance->ShowPowerBreakdown("7");
  // The dialog already holds the answer for "1". Once IsAnswered has dropped, the question for "7"
  // is pending, and the old breakdown must be gone.
  ASSERT_TRUE(Until([this] { return *The<ServerContent>("breakdown/asked").IsAnswered; }));
  EXPECT_FALSE(shows());
}

TEST_F(PlayerPageTest, GoldIsCountedWheneverThePlayerLooks) {
  Open("1");
  for (int i = 0; i < 2; ++i) {
    Press("gold_tab");
    server.Next<Server::PurchasedGoldRequest>();
    EXPECT_TRUE(Until([&] { return The<LocalPlayerStateView>("profile").FreeGold > 0; }));
    // Leaves the tab after the first round only, so that the second press enters it anew and asks
    // again. The second round ends on the gold tab, which matters for the reopening below.
    if (i == 0) Press("details_tab");
  }
  DialogSystem::CloseAllPages();
  ASSERT_TRUE(Shows(None));
  Open("1");
  server.Next<Server::PurchasedGoldRequest>();  // he looks there again
}

}  // namespace
