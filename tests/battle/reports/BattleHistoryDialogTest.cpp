/*
 * Walks through the list of battles fought at one map tile, into single reports, on to the replay
 * and back again. The fixture starts the session, opens the list for the tile at 47, 30 and waits
 * until its first page stands. Since answers arrive some frames after a tap, the helpers wait for
 * the open page together with its title or position before a test goes on. The tests also take
 * requests from the simulated game server, to see what was asked and how often.
 */
#include "battle/reports/BattleHistoryDialog.h"

#include "battle/replay/BattlePlayback.h"
#include "battle/reports/BattleLogDisplayDialog.h"
#include "engine/objects/Scenes.h"
#include "model/battles/BattleHistoryDialogParameters.h"
#include "model/map/Tile.h"
#include "protocol/Reports.h"
#include "session/SessionTest.h"
#include "support/LateNews.h"

namespace {

/// The player looks up who has fought for his frontier base.
class BattleHistoryDialogTest : public SessionTest {
 protected:
  void OpenHistory() {
    Start();
    ASSERT_TRUE(EntersGame());
    DialogSystem::ShowPage({Page::s_dialog_battle_history,
                            BattleHistoryDialogParameters{.tileData = New<Tile>(47, 30, nullptr)}});
    ASSERT_TRUE(ShowsPage("1 / 2"));
  }
  static bool IsOpen(Page page) { return DialogSystem::CurrentlyOpenPage() == page; }
  bool ShowsPage(const std::string& position) {
    return Until([&] {
      // The position alone is not enough: it can change before the rows have come, so a row that
      // can be tapped is awaited too.
      return IsOpen(Page::s_dialog_battle_history) &&
             *Scenes::FindFirst<BattleHistoryDialog>()->Position == position &&
             UsableWidget("battle_row");
    });
  }
  bool ShowsReport(const std::string& title) {
    return Until([&] {
      return IsOpen(Page::s_dialog_battle_report) &&
             *Scenes::FindFirst<BattleLogDisplayDialog>()->Title == title;
    });
  }
};

TEST_F(BattleHistoryDialogTest, FromTheListToTheReplayAndBack) {
  OpenHistory();
  TapOnceThere("battle_row");
  ASSERT_TRUE(ShowsReport("Your frontier base was attacked"));
  TapOnceThere("next");
  ASSERT_TRUE(ShowsReport("The ballista held them off"));
  // Another dialog is laid over the report; once it closes, the second report must return, not the
  // first one of the list.
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_loot_info});
  ASSERT_TRUE(Until(
      [] { return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_loot_info; }));
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_loot_info);
  ASSERT_TRUE(ShowsReport("The ballista held them off")) << "after something lay over it";
  TapOnceThere("watch");
  ASSERT_TRUE(Until([] {
    // The playback may not exist yet, hence the check before its flag is read.
    const auto playback = Scenes::FindFirst<BattlePlayback>();
    return playback && playback->IsPlaying;
  }));
  // The replay clears the dialogs away, yet closing it must bring the same report back, and behind
  // that the list.
  EXPECT_TRUE(DialogSystem::Empty());
  TapOnceThere("close");
  ASSERT_TRUE(ShowsReport("The ballista held them off"));
  TapOnceThere("close");
  EXPECT_TRUE(ShowsPage("1 / 2")) << "the list lies behind it, as before";
}

TEST_F(BattleHistoryDialogTest, ItIsAskedForOnceAlsoWhereItFollowsItsAcknowledgement) {
  const LateNews late;
  OpenHistory();
  // Take removes the request it returns, so the second call finds something only if the page was
  // asked for twice.
  EXPECT_TRUE(world.game.Take<Server::RequestMapTileReports>());
  EXPECT_FALSE(world.game.Take<Server::RequestMapTileReports>());
}

TEST_F(BattleHistoryDialogTest, TheFormerPageNeverStandsInTheNextOne) {
  OpenHistory();
  // Replaces the server's answer with silence, so page 2 stays without content while its position
  // is already shown.
  world.game.On<Server::RequestMapTileReports>([](auto&, const auto&) {});  // tells later
  TapOnceThere("next");
  ASSERT_TRUE(Until([] { return *Scenes::FindFirst<BattleHistoryDialog>()->Position == "2 / 2"; }));
  EXPECT_FALSE(UsableWidget("battle_row"));
}

TEST_F(BattleHistoryDialogTest, PagesAreTurnedFromTheListAndFromAReport) {
  OpenHistory();
  TapOnceThere("next");
  ASSERT_TRUE(ShowsPage("2 / 2"));
  EXPECT_FALSE(Scenes::FindFirst<BattleHistoryDialog>()->CanMoveNext);
  // A late answer about another place changes nothing.
  GameServer4X::_onMapTileReports(
      Server::MapTileReports{.location = Server::Coord{1, 1}, .pageTotal = 9});
  // The answer was for the tile at 1, 1 and spoke of 9 pages; the list for 47, 30 keeps its 2.
  EXPECT_EQ(*Scenes::FindFirst<BattleHistoryDialog>()->PageTotal, 2);

  TapOnceThere("battle_row");
  ASSERT_TRUE(ShowsReport("Nobody fought for your frontier base"));
  TapOnceThere("close");
  ASSERT_TRUE(ShowsPage("2 / 2"));
  TapOnceThere("previous");
  ASSERT_TRUE(ShowsPage("1 / 2"));
  TapOnceThere("battle_row");
  // The fourth step leaves the first page: its title is the one that was opened from page 2 above,
  // so paging in a report runs on across the pages of the list.
  for (const char* title :
       {"The ballista held them off", "Your frontier base was taken",
        "Something happened at your frontier base", "Nobody fought for your frontier base"}) {
    TapOnceThere("next");
    ASSERT_TRUE(ShowsReport(title));
  }

  using Request = Server::RequestMapTileReports;
  while (world.game.Take<Request>()) continue;
  DialogSystem::ShowPage({Page::s_dialog_battle_history,
                          BattleHistoryDialogParameters{.tileData = New<Tile>(1, 1, nullptr)}});
  // Earlier requests were drained before the dialog opened, so the one caught here belongs to the
  // new tile.
  std::shared_ptr<const Request> asked;
  ASSERT_TRUE(Until([&] { return bool(asked = world.game.Take<Request>()); }));
  EXPECT_EQ(asked->page, 0) << "another place begins with its latest battles";
}

}  // namespace
