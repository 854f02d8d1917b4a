/*
 * Tests the ranking lists from both ends: what a Ranking asks the server for, and what it shows of
 * the answers. Some tests let the game answer and play the player with presses and pulls. The
 * paging test silences the game, pushes pieces by hand with Answer and reads each request back
 * through Asked. A piece holds up to 20 ranks and, where there is room, the next one overlaps it
 * by half, so that what the player looks at stays in the list.
 */
#include "views/rankings/Ranking.h"

#include "enums/RankingCriteria.h"
#include "model/PagesTest.h"
#include "model/alliance/AllianceState.h"
#include "protocol/Arena.h"
#include "protocol/Rankings.h"
#include "views/rankings/PlayerPowerRankingView.h"

namespace {

using Request = Server::RequestPlayerPowerRanking;
using Players = DynamicListView<PlayerPowerRankingView>;

class RankingTest : public PagesTest {
 protected:
  void OpenRanks() {
    OpenPage(GuiPageIdentifier::s_menu_leaderboard);
    ASSERT_TRUE(Until([this] { return List().GetItemCount() > 0; }));
    // Twenty frames of 0.05 make one second, in which the list can come to rest before ranks and
    // heights are read.
    Frames(20, 0.05);
  }
  Players& List() { return The<Players>("players/places"); }
  int FirstRank() { return List().Items().front()->rank; }
  int LastRank() { return List().Items().back()->rank; }
  /// On the screen; none where it is out of sight.
  std::optional<float> HeightOf(int rank) {
    const auto row = List().FindView([=](const auto& view) { return view.Rank == rank; });
    return row ? std::optional(On(row->Object()).y) : std::nullopt;
  }
  /// The player pulls the list past an end and lets it go.
  void Pull(float position, float by) {
    List().scrollRect->SetVerticalPosition(position);
    Frames(3);
    const Vector2 middle = On(List().Object());
    finger.Down(middle);
    Frames(1);
    // The way is split into five moves with a frame each, so that it is felt as a drag: for -200
    // the finger goes 40 at a time.
    for (int i = 1; i <= 5; ++i) {
      finger.Move(middle + Vector2{0, by * float(i) / 5});
      Frames(1);
    }
    finger.Up();
    Frames(2);
  }
  /// What was asked for last: the first rank, or -1 for nothing.
  int Asked() {
    GameServer4X::Send(Server::RequestArenaCampaigns());  // arrives after it
    // Once this marker has arrived, a ranking request sent before it has arrived too, so an empty
    // Take really means that none was sent.
    server.Next<Server::RequestArenaCampaigns>();
    const auto request = world.game.Take<Request>();
    return request ? request->rankStart : -1;
  }
  // The criterion must be the one last asked for, or the answer is dropped; the default fits the
  // paging test, which sorts by PowerHero.
  void Answer(int start, int count, int total,
              RankingCriteria criterion = RankingCriteria::PowerHero) {
    Server::PlayerPowerRanking answer{.countTotal = total,
                                      .specificPlayerRank = start,
                                      .rankStart = start,
                                      .rankCount = count,
                                      .sortCriterion = criterion};
    for (int i = 0; i < count; ++i) {
      answer.entries.push_back({.rank = start + i, .playerId = std::to_string(start + i)});
    }
    server.Push(answer);
  }
};

TEST_F(RankingTest, ItOpensAtThePlayersPlaceAndGoesOnInBothDirections) {
  OpenRanks();
  // Ranks count from 1, so 0 names none of them: it asks for the piece that holds the player's own
  // row, which is looked for next.
  EXPECT_EQ(server.Next<Request>().rankStart, 0);
  const auto own = List().FindView([](const auto& view) { return *view.IsMe; });
  ASSERT_TRUE(own) << "in sight";
  EXPECT_EQ(LastRank(), FirstRank() + 19);

  for (const bool springsBack : {false, true}) {  // still, when the answer comes
    const int start = FirstRank();
    // The request is held until Release, which leaves time to measure the list before new rows
    // come.
    world.game.Hold<Request>();
    Pull(1, -200);
    // In the first pass a second goes by and the list is at rest when the answer comes; in the
    // second the answer falls into the movement.
    if (!springsBack) Frames(20, 0.05);
    // This rank is in both pieces: with a start of 41 the next one runs from 31 to 50, and rank 42
    // moves from the second row to the twelfth.
    const std::optional<float> height = HeightOf(start + 1);
    world.game.Release();
    EXPECT_EQ(server.Next<Request>().rankStart, start - 10);
    EXPECT_TRUE(Until([&] { return FirstRank() == start - 10; }));
    Frames(20, 0.05);
    ASSERT_TRUE(height && HeightOf(start + 1)) << "what he has looked at is in sight";
    // A list at rest may shift by 5 at most. One that is still springing back moves by itself, so
    // up to the length of the pull is allowed.
    EXPECT_NEAR(*HeightOf(start + 1), *height, springsBack ? 200 : 5);
  }
  // A new piece replaces the old one; the list does not grow.
  EXPECT_EQ(List().GetItemCount(), 20);
}

TEST_F(RankingTest, EachPieceBeginsWhereTheLastOneWillHelp) {
  world.game.On<Request>([](auto&, const auto&) {});
  OpenPage(GuiPageIdentifier::s_menu_leaderboard);
  Ranking& ranking = The<Ranking>("players/asked");
  EXPECT_EQ(Asked(), 0);
  ranking.SortBy(RankingCriteria::PowerHero);
  const auto sorted = server.Next<Request>();
  EXPECT_EQ(sorted.rankCount, 20) << "although nothing shows yet";
  EXPECT_EQ(sorted.sortCriterion, RankingCriteria::PowerHero);
  // An answer in another order than the one last asked for must not fill the list.
  Answer(1, 20, 95, RankingCriteria::PowerTotal);
  EXPECT_EQ(List().GetItemCount(), 0) << "he has sorted anew since";

  struct Case {
    int start, count, total;
    void (Ranking::*show)();
    int asked;
  };
  // A step is 10 ranks, kept within bounds: from 41 it goes to 31 or 51, from 5 it stops at 1, and
  // from 71 it stops at 95 - 20 = 75. At either bound nothing is asked. Where 3 of 7 are shown, 7
  // - 20 falls below 1, so the piece is asked for again from 1.
  for (const Case& one : {Case{1, 20, 95, &Ranking::ShowEarlier, -1},
                          {5, 20, 95, &Ranking::ShowEarlier, 1},
                          {41, 20, 95, &Ranking::ShowEarlier, 31},
                          {41, 20, 95, &Ranking::ShowLater, 51},
                          {71, 20, 95, &Ranking::ShowLater, 75},
                          {75, 20, 95, &Ranking::ShowLater, -1},
                          {1, 3, 7, &Ranking::ShowLater, 1}}) {
    Answer(one.start, one.count, one.total);
    (ranking.*one.show)();
    EXPECT_EQ(Asked(), one.asked) << one.start;
  }
  ranking.ShowLater();
  EXPECT_EQ(Asked(), -1) << "the answer is awaited";
  // After 31 seconds the lost answer is no longer waited for, and the same piece may be asked for
  // again.
  Skip(31);
  ranking.ShowLater();
  EXPECT_EQ(Asked(), 1);

  Answer(1, 0, 0);
  EXPECT_TRUE(Search("players/nothing", SceneObject::Inactive::Skipped));
}

TEST_F(RankingTest, EachIsSortedByTouchesAndTellsWhatPowerIsMadeOf) {
  using enum GuiPageIdentifier;
  struct Case {
    GuiPageIdentifier page;
    const char *tab, *table, *order;
    RankingCriteria criterion;
    int places;
  };
  for (const Case& one : {Case{s_menu_leaderboard, "players_tab", "players", "by_hero",
                               RankingCriteria::PowerHero, 20},
                          {s_menu_leaderboard, "alliances_tab", "alliances", "by_land",
                           RankingCriteria::PowerDominion, 2},
                          {s_menu_alliance_members, "ranking_tab", "ranking", "by_war",
                           RankingCriteria::PointsWar, 4}}) {
    OpenPage(one.page);
    Press(one.tab);
    const std::string table = one.table;
    auto& list = The<DynamicListViewBase>(table + "/places");
    EXPECT_TRUE(Until([&] { return list.GetItemCount() == one.places; })) << table;
    Press(table + "/" + one.order);
    EXPECT_EQ(The<Ranking>(table + "/asked").Criterion, one.criterion);
    // The list may be out of sight until the newly sorted rows are there, and its first row is
    // pressed next.
    EXPECT_TRUE(Until([&] { return list.Object().ActiveInHierarchy(); })) << "sorted";
    list.scrollRect->SetVerticalPosition(1);  // the first row is whole
    Press(table + "/power");
    EXPECT_TRUE(Shows(s_dialog_power_breakdown)) << table;
    DialogSystem::CloseAllPages();
  }
}

TEST_F(RankingTest, WhoHasLeftHisAllianceFindsAnotherTabThanItsRanks) {
  OpenRanks();
  Press("members_tab");
  // Another page is opened in between, so that the leaderboard has to choose its tab anew; the
  // last one used belongs to the alliance.
  OpenPage(GuiPageIdentifier::s_menu_vip);
  // The alliance is cleared before the event, so whoever hears it already finds none.
  AllianceState::me = nullptr;
  AllianceState::OnPlayerLeftAlliance();
  OpenRanks();
  EXPECT_TRUE(List().Object().ActiveInHierarchy());
}

TEST_F(RankingTest, OnlyRealAlliancesAreThePlayersOwn) {
  const std::string own = Me().AllianceId;
  auto& view = SceneObject::New("row").Add<PlayerPowerRankingView>();
  // Two empty ids are equal as texts but mean no alliance, so they must not count as the same one.
  for (const auto& [mine, his, isSame] :
       {std::tuple(own, own, true), {own, "a2", false}, {"", "", false}}) {
    PushMe([&](Server::Player& me) { me.allianceId = mine; });
    view.SetItem(New<Server::PlayerPowerRankingEntry>(
        Server::PlayerPowerRankingEntry{.playerId = "2", .allianceId = his}));
    EXPECT_EQ(view.IsMyAlliance, isSame) << mine;
  }
  // The row still holds the last entry, whose empty alliance id is shown as a dash.
  EXPECT_EQ(*view.AllianceName, "-");
}

}  // namespace
