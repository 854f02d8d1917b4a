/*
 * Plays the report inbox through taps, with a test game standing behind the session as its server.
 * OpenInbox enters the game, moves to the page and waits for the first answer; after that each
 * test taps widgets and polls with Shows, ShowsReport or Until, since rows and position text
 * arrive some frames later. Messages go the other way through the fixture's server, which shares
 * world.game with the session: Push sends news to the page, while Take and Asked read back what
 * the page has requested.
 */
#include "events/reports/ReportInboxPage.h"

#include "battle/reports/BattleLogDisplayDialog.h"
#include "engine/objects/Scenes.h"
#include "enums/BattleReportContextTypes.h"
#include "enums/NotificationCategories.h"
#include "model/map/Tile.h"
#include "model/map/TileInfoDialogParameters.h"
#include "protocol/Reports.h"
#include "protocol/Toasts.h"
#include "session/SessionTest.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/widgets/ServerContent.h"
#include "ui/widgets/SubPages.h"
#include "views/reports/BattleLogReportView.h"

namespace {

class ReportInboxPageTest : public SessionTest {
 protected:
  // A failed ASSERT in here leaves only this helper, not the test that called it, so the tests
  // check for themselves what the inbox shows.
  void OpenInbox(GuiPageParameters parameters = {}) {
    Start();
    ASSERT_TRUE(EntersGame());
    MenuSystem::MoveToPage({Page::s_menu_report_inbox, std::move(parameters)});
    ASSERT_TRUE(Reaches(Page::s_menu_report_inbox));
    ASSERT_TRUE(HasAnswer());
  }
  static ReportInboxPage& Inbox() { return *Scenes::FindFirst<ReportInboxPage>(); }
  bool HasAnswer() {
    return Until([] { return Inbox().content->CurrentState == ServerContent::State::Answered; });
  }
  // Text, row count and answered state have to hold in the same poll. Otherwise the new position
  // over the old rows, or old rows during a running request, could pass for the finished page.
  bool Shows(const std::string& position, std::size_t rows) {
    return Until([&] {
      return *Inbox().Position == position && Inbox().reports->Items().size() == rows &&
             Inbox().content->CurrentState == ServerContent::State::Answered;
    });
  }
  bool ShowsReport(const std::string& position) {
    return Until([&] {
      return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_battle_report &&
             *Scenes::FindFirst<BattleLogDisplayDialog>()->Position == position;
    });
  }
  /// The last one that the server has heard.
  template <class Request>
  Request Asked() {
    // Empties the queue of this request type, so a later Take finds only what was sent afterwards.
    // With nothing in the queue the result is a default-constructed request.
    Request last;
    while (const auto next = world.game.Take<Request>()) last = *next;
    return last;
  }
  TestServer server{world.game};
};

TEST_F(ReportInboxPageTest, FromTheSecondPageToABattleAndBack) {
  OpenInbox();
  ASSERT_TRUE(Shows("1 / 2", 10));
  TapOnceThere("inbox/next");
  ASSERT_TRUE(Shows("2 / 2", 3));
  TapOnceThere("battle_row");
  // The first page holds ten rows, so the first row of the second page is number 11 of 10 + 3 =
  // 13.
  ASSERT_TRUE(ShowsReport("11 / 13"));
  TapOnceThere("report/previous");
  EXPECT_TRUE(ShowsReport("10 / 13")) << "on the page before, which the inbox turns to";
  // Watching leaves the inbox for another page altogether, so closing the battle has to bring back
  // both the inbox and the dialog at the same report.
  TapOnceThere("report/watch");
  ASSERT_TRUE(Reaches(Page::s_menu_battle_anamatic));
  TapOnceThere("close");
  ASSERT_TRUE(ShowsReport("10 / 13"));
  Scenes::SetPaused(true);
  // The clock jumps while the game is paused, so on resuming the three hours count as absence and
  // lead through the loading page.
  DateTime::SetUtcNow(DateTime::UtcNow() + TimeSpan::FromHours(3));
  Scenes::SetPaused(false);
  EXPECT_TRUE(Reaches(Page::s_menu_loading_page));
  ASSERT_TRUE(ShowsReport("10 / 13")) << "after a long absence, too";
  TapOnceThere("report/close");
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  EXPECT_TRUE(Shows("1 / 2", 10));
  TapOnceThere("inbox/previous");
  EXPECT_TRUE(Shows("2 / 2", 3)) << "before the first page comes the last";
  // Four reports fit on one page of ten, so the second page, which is open now, ceases to exist
  // and the inbox has to fall back to the first.
  server.Push(Server::UpdatePlayerReports{
      .totalCount = 4, .type = ReportTypes::BattleLog, .requested = true});
  EXPECT_TRUE(Shows("1 / 2", 10)) << "when there is no second page any more";
}

TEST_F(ReportInboxPageTest, ABattleIsMarkedUntilThePlayerHasReadAboutIt) {
  // Adds up IsNew as 0 or 1 over the visible rows; inactive row objects are skipped so that they
  // can't distort the count.
  const auto countNew = [] {
    int count = 0;
    for (const auto& row : Scenes::FindAll<BattleLogReportView>(SceneObject::Inactive::Skipped)) {
      count += row->IsNew;
    }
    return count;
  };
  OpenInbox();
  ASSERT_TRUE(Shows("1 / 2", 10));
  EXPECT_EQ(countNew(), 2);
  TapOnceThere("battle_row");
  ASSERT_TRUE(ShowsReport("1 / 13"));
  EXPECT_EQ(countNew(), 1);
  // Paging inside the dialog counts as reading too: opening report 1 takes the marks from 2 to 1,
  // and stepping on to report 2 takes them to 0.
  TapOnceThere("report/next");
  ASSERT_TRUE(ShowsReport("2 / 13"));
  EXPECT_EQ(countNew(), 0);
  TapOnceThere("report/close");
  TapOnceThere("inbox/next");
  ASSERT_TRUE(Shows("2 / 2", 3));
  // Next on the last page wraps round to the first, so the row is looked at after a full round
  // through the pages.
  TapOnceThere("inbox/next");
  ASSERT_TRUE(Shows("1 / 2", 10));
  EXPECT_TRUE(Inbox().reports->Items().front()->Read) << "the server knows of it, too";
}

TEST_F(ReportInboxPageTest, ATileLeadsToItsBattles) {
  OpenInbox();
  // Moves the inbox on and over to another tab before leaving it, so the way from the tile has to
  // replace that state and not merely reopen the page.
  TapOnceThere("inbox/next");
  TapOnceThere("activity_tab");
  MenuSystem::MoveToPage({Page::s_menu_main_map});
  ASSERT_TRUE(Reaches(Page::s_menu_main_map));
  OverlaySystem::ShowPage(
      {Page::s_overlay_map_tile_info, TileInfoDialogParameters{New<Tile>(47, 30, nullptr)}});
  TapOnceThere("tile_info/more");
  TapOnceThere("tile_info/reports");
  ASSERT_TRUE(Shows("1 / 1", 5));
  EXPECT_TRUE(*Inbox().filterToggle->on);
  EXPECT_FALSE(UsableWidget("inbox/next")) << "there is one page";

  // Off and on again: all 13 battles come back as two pages, then the filter narrows them once
  // more before the kind is chosen.
  TapOnceThere("filter");
  ASSERT_TRUE(Shows("1 / 2", 10)) << "without the filter";
  TapOnceThere("filter");
  TapOnceThere("kind");
  ASSERT_TRUE(Until([] { return bool(Scenes::FindFirst<BattleReportTypeListView>()); }));
  Scenes::FindFirst<BattleReportTypeListView>()->ScrollTo(2);
  // Lets the list come to rest on the entry it was scrolled to before ok is tapped.
  Frames(20, 0.05);
  TapOnceThere("ok");
  ASSERT_TRUE(Shows("1 / 1", 5)) << "those in which the player defended himself";
  TapOnceThere("opponent");
  Type("Corvane");
  TapOnceThere("search");
  ASSERT_TRUE(Shows("1 / 1", 5));
  // The steps before have sent requests as well; Asked passes over them and returns the last, the
  // one that the search caused.
  EXPECT_EQ(Asked<Server::RequestPlayerReports>().battleReportPlayerName, "Corvane");
}

TEST_F(ReportInboxPageTest, TheTabThatWasChosenLastShows) {
  OpenInbox();
  // Keeps the answers back while three tabs are chosen in a row. On Release the answers to the
  // earlier requests come in as well, and they must not replace what the last tab shows.
  world.game.Hold<Server::RequestPlayerReports>();
  TapOnceThere("inbox/next");
  TapOnceThere("bases_tab");
  TapOnceThere("alliance_tab");
  world.game.Release();
  ASSERT_TRUE(Shows("1 / 1", 3));
  EXPECT_EQ(Asked<Server::RequestPlayerReports>().battleReportContextType,
            BattleReportContextTypes::Alliance);

  TapOnceThere("bases_tab");
  ASSERT_TRUE(Shows("1 / 1", 3));
  // This tab has three rows on one page just like the alliance's, so position and count can't tell
  // them apart; the kind of row can.
  EXPECT_TRUE(UsableWidget("base_report_row"));
  TapOnceThere("alliance_tab");

  // Something new has happened: the page is asked for again.
  server.Push(Server::UpdatePlayerReports{.newCount = 1, .type = ReportTypes::BattleLog});
  server.Next<Server::RequestPlayerReports>();
  server.Next<Server::NotifyPlayerReportsChecked>();
  EXPECT_TRUE(Shows("1 / 1", 3));

  world.game.Refuse<Server::RequestPlayerReports>();
  TapOnceThere("bases_tab");
  TapOnceThere("again");
  EXPECT_TRUE(Until([] { return *Inbox().content->IsRefused; }));
}

TEST_F(ReportInboxPageTest, RowsOfTheFormerTabNeverStandInTheNextOne) {
  OpenInbox();
  ASSERT_TRUE(Shows("1 / 2", 10));
  // The request is still answered, but no reports are sent with it. The page thus counts as
  // answered while it has no rows of its own, which is when leftovers of the battle tab would
  // show.
  world.game.On<Server::RequestPlayerReports>([](auto&, const auto&) {});  // tells later
  TapOnceThere("alliance_tab");
  ASSERT_TRUE(HasAnswer());
  EXPECT_FALSE(UsableWidget("battle_row"));
}

TEST_F(ReportInboxPageTest, BattlesAreSeenOnlyWhereTheyAreListed) {
  OpenInbox();
  TapOnceThere("activity_tab");
  ASSERT_TRUE(Until([] { return *Inbox().Position == "1 / 2"; }));
  // Throws away the notices sent so far, so that the Take at the end can only find one caused by
  // the push or the page turn that follow.
  Asked<Server::NotifyPlayerReportsChecked>();
  server.Push(Server::UpdatePlayerReports{.newCount = 2});
  TapOnceThere("inbox/next");
  // Waiting for the second page gives a wrong notice time to arrive before its absence is checked.
  ASSERT_TRUE(Until([] { return *Inbox().Position == "2 / 2"; }));
  EXPECT_FALSE(world.game.Take<Server::NotifyPlayerReportsChecked>());
}

TEST_F(ReportInboxPageTest, NewsAreFilteredByTheirKind) {
  OpenInbox();
  TapOnceThere("activity_tab");
  ASSERT_TRUE(Until([] { return Inbox().activity->Items().size() == 10; }));
  EXPECT_EQ(*Inbox().Position, "1 / 2");
  TapOnceThere("filter");
  ASSERT_TRUE(HasAnswer());
  const std::size_t kinds = Asked<Server::ToastLogRequestFiltered>().filterCategory.size();
  TapOnceThere("activity_filter");
  // Switching the filter on asks for a number of kinds; one tap on an entry takes a single kind
  // out of the next request.
  EXPECT_EQ(server.Next<Server::ToastLogRequestFiltered>().filterCategory.size(), kinds - 1);
  // Sets the toggles directly instead of tapping them. With no kind left there is nothing to list,
  // and the page has to say so.
  for (ActivityLogFilterEntryView& one : Inbox().activityFilters->Views())
    one.FilterToggle->on = false;
  EXPECT_TRUE(Until([] { return *Inbox().content->HasNothing; }));
}

}  // namespace
