/*
 * Pushes pages of reports to the client's report state and checks what it keeps, counts and asks
 * for. Reports are stored by kind and by their position in the whole list, and a page of another
 * kind clears the one before. Requests go out one at a time: while one is under way only the
 * latest wish is kept, and the end of the session drops that as well. The number of new reports
 * goes to a notification badge, which looking into the inbox resets.
 */
#include "model/reports/ReportState.h"

#include "enums/ImageTypes.h"
#include "enums/ReportTypes.h"
#include "model/StateTest.h"
#include "model/battles/BattleLogReport.h"
#include "model/notifications/NotificationState.h"
#include "model/reports/BaseReport.h"
#include "net/SessionEvents.h"
#include "protocol/Definitions.h"

namespace {

using enum ReportTypes;
using testing::ElementsAre;
using testing::IsEmpty;
using Page = Server::UpdatePlayerReports;

// Starts with no reports and records each update that is told, by kind and total.
class ReportStateTest : public StateTest {
 protected:
  ReportStateTest() {
    SessionEvents::_onShutdown();  // without what the world gave at the login
    ReportState::_onUpdateReportState +=
        {kNoOwner, [this](ReportTypes type, bool, int total) { told.emplace_back(type, total); }};
  }
  static ReportState& State() { return *ReportState::Instance; }
  // Returns the badge itself and not a copy, so that a test can also set it.
  static Bindable<int>& Badge() {
    return NotificationState::UnseenNotifications[NotificationBadges::Report];
  }
  std::vector<std::pair<ReportTypes, int>> told;
};

TEST_F(ReportStateTest, HoldsTheLastPageOfTheLastKind) {
  server.Push(Server::UpdateGameDefinitions{
      .reports = {{.reportType = ActivityLog, .image = {{ImageTypes::Icon, 5}}}}});
  server.Push(
      Page{.reports = {{.reportId = "x", .type = ActivityLog, .timeStamp = 7, .read = true}},
           .newCount = 5,
           .totalCount = 1,
           .type = ActivityLog});
  // The index is the position in the whole list, here 0 because the page gave no start. The image
  // isn't part of the message but comes from the definition of the kind.
  const Ref<Report> report = State().Reports[ActivityLog][0];
  EXPECT_EQ(report->ID, "x");
  EXPECT_EQ(report->Images[ImageTypes::Icon], 5);
  EXPECT_EQ(Badge(), 5);

  const Server::Report battle{.type = BattleLog};
  // Two reports from position 20 on fill 20 and 21; the total of 30 is only a count, so 22 stays
  // empty.
  server.Push(Page{.reports = {battle, battle}, .totalCount = 30, .start = 20, .type = BattleLog});
  EXPECT_TRUE(State().Reports[ActivityLog].empty());
  EXPECT_FALSE(State().HasReportCount(ActivityLog));
  EXPECT_TRUE(State().HasReportCount(BattleLog));
  EXPECT_TRUE(State().Reports[BattleLog][20] && State().Reports[BattleLog][21]);
  EXPECT_FALSE(State().Reports[BattleLog][22]);
  // This page brought no new count, which sets the badge back from 5 to 0.
  EXPECT_EQ(Badge(), 0);

  server.Push(Page{.newCount = 3});  // which only counts
  // The arena's count of 8 doesn't go to this badge, which keeps the 3 from the page before.
  server.Push(Page{.newCount = 8, .type = ArenaLog});
  EXPECT_EQ(Badge(), 3);
  // Three updates for four pages: the one that only counts isn't told.
  EXPECT_THAT(told, ElementsAre(std::pair(ActivityLog, 1), std::pair(BattleLog, 30),
                                std::pair(ArenaLog, 0)));
}

TEST_F(ReportStateTest, EveryKindHasItsClass) {
  // RefCast gives an empty reference for the wrong class, as the check with ActivityLog shows, so
  // reading a member proves the class.
  for (ReportTypes type : {BattleLog, ArenaLog}) {
    const auto report = RefCast<BattleLogReport>(ReportState::LoadReport({.type = type}, true));
    EXPECT_TRUE(report->IsDialog);
  }
  const auto base = RefCast<BaseReport>(ReportState::LoadReport(
      {.type = BaseSpawned, .baseReport = Server::BaseReport{Server::Coord{4, 5}, "tile", "base"}},
      false));
  EXPECT_EQ(base->Location, Vector2(4, 5));
  EXPECT_EQ(base->mapTileId, "tile");
  EXPECT_EQ(base->baseId, "base");
  // A base report without its details is still made, with an empty id.
  EXPECT_EQ(RefCast<BaseReport>(ReportState::LoadReport({.type = BaseSpawned}, false))->baseId, "");
  EXPECT_FALSE(RefCast<BattleLogReport>(ReportState::LoadReport({.type = ActivityLog}, false)));
  EXPECT_TRUE(ReportState::LoadReport({.type = ReportTypes(5)}, false)) << "which nothing defines";
}

TEST_F(ReportStateTest, AsksForOnePageAtATimeAndThenForTheOneThatIsWantedLast) {
  world.game.Refuse<Server::RequestPlayerReports>();
  std::string answered;
  const auto ask = [&](const char* name, int start) {
    // The name is captured by value because the answer comes after this call has returned.
    State().RequestReports({.start = start}, {kNoOwner, [&answered, name] { answered += name; }});
  };
  // "a" goes out at once, "b" has to wait and "c" takes its place. The handler of "b" is never
  // called and position 20 is never asked for. A refusal also counts as an answer, or "c" would
  // wait for ever.
  ask("a", 10);
  ask("b", 20);
  ask("c", 30);
  EXPECT_TRUE(Until([&] { return answered == "ac"; })) << answered;
  EXPECT_TRUE(State().IsUpToDate()) << "after a refusal";
  EXPECT_EQ(server.Next<Server::RequestPlayerReports>().start, 10);
  EXPECT_EQ(server.Next<Server::RequestPlayerReports>().start, 30);
}

TEST_F(ReportStateTest, ThePageThatSomebodyWaitedForIsNotAskedForByTheNextPlayer) {
  // No page is ever sent, so 10 stays under way and 20 is left waiting when the session ends.
  world.game.On<Server::RequestPlayerReports>([](auto&, const auto&) {});  // says nothing
  State().RequestReports({.start = 10});
  State().RequestReports({.start = 20});
  EXPECT_EQ(server.Next<Server::RequestPlayerReports>().start, 10);
  SessionEvents::_onShutdown();
  // A page is what could set a waiting request off. Had 20 outlived the session, it would be found
  // before 30.
  server.Push(Page{.type = BattleLog});
  State().RequestReports({.start = 30});
  EXPECT_EQ(server.Next<Server::RequestPlayerReports>().start, 30);
}

TEST_F(ReportStateTest, LookingIntoTheInboxIsToldOnce) {
  Badge() = 3;
  State().MarkAsSeen();
  State().MarkAsSeen();
  server.Next<Server::NotifyPlayerReportsChecked>();
  // Leaves time for a second message to arrive, since looking at once could miss it.
  Frames(5);
  EXPECT_FALSE(world.game.Take<Server::NotifyPlayerReportsChecked>());
  EXPECT_EQ(Badge(), 0);
}

}  // namespace
