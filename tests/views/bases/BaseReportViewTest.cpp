/*
 * Checks how rows of base reports get the map tiles they tell about. A row takes a tile that the
 * map knows at once; otherwise it sets RequestingTile and the places of several rows go out in one
 * request. Once it has its tile, a row keeps it even when the map forgets that part, and still
 * follows broadcasts about the place. Asked reads the requests in the order they were sent, so a
 * test has to take the earlier ones before it looks for a new one.
 */
#include "views/bases/BaseReportView.h"

#include "enums/Entities.h"
#include "enums/LabelTypes.h"
#include "enums/Privacy.h"
#include "enums/ReportTypes.h"
#include "model/StateTest.h"
#include "model/map/MapData.h"
#include "model/reports/BaseReport.h"
#include "model/reports/BaseReportTiles.h"
#include "protocol/Map.h"
#include "protocol/Reports.h"

namespace {

using testing::ElementsAre;

class BaseReportViewTest : public StateTest {
 protected:
  static Ref<Report> At(int x, int y) {
    return New<BaseReport>(
        Server::Report{.type = ReportTypes::BaseSpawned,
                       .baseReport = Server::BaseReport{.location = Server::Coord{x, y}}});
  }
  static BaseReportView& Row(const Ref<Report>& report) {
    auto& row = SceneObject::New("row").Add<BaseReportView>();
    row.SetItem(report);
    return row;
  }
  // Skips requests without places; a failure ends the loop, which might otherwise not end.
  std::vector<IntVector2> Asked() {
    std::vector<IntVector2> cells;
    while (cells.empty() && !HasFailure()) {  // others ask for other lists
      for (const Server::Coord& place : server.Next<Server::TileListRequest>().coordinates) {
        cells.push_back({place.x, place.y});
      }
    }
    return cells;
  }
  static Server::TileData Ruin(int x, int y, int level) {
    return {.position = Server::Coord{x, y},
            .bases = {
                {.baseType = Entities::Ruin, .privacyType = Privacy::Tharnum, .baseLevel = level}}};
  }
};

TEST_F(BaseReportViewTest, APageOfRowsAsksOnceForWhatTheMapDoesNotKnow) {
  // Pushed before the rows are made, so (3, 3) is the one place that needs no request.
  server.Push(
      Server::RegionResponse{.mapRegion = Server::MapDataRegion{.fullTiles = {Ruin(3, 3, 2)}}});
  BaseReportView& known = Row(At(3, 3));
  BaseReportView &first = Row(At(44, 29)), &gone = Row(At(7, 7)), &second = Row(At(36, 21));
  BaseReportView& same = Row(At(44, 29));
  EXPECT_FALSE(known.RequestingTile);
  EXPECT_EQ((*known.Base)->UpgradeLevel, 2);
  EXPECT_TRUE(first.RequestingTile && second.RequestingTile && same.RequestingTile);
  // Destroyed while its request is pending: the place is still asked for, and the answer must not
  // reach for the row.
  gone.Object().Destroy();
  // Four rows were waiting but three places are named, as (44, 29) is asked for once and serves
  // two rows.
  EXPECT_THAT(Asked(), ElementsAre(IntVector2{44, 29}, IntVector2{7, 7}, IntVector2{36, 21}));
  EXPECT_TRUE(Until([&] { return !first.RequestingTile && !second.RequestingTile; }));
  EXPECT_FALSE(same.RequestingTile);
  EXPECT_EQ((*second.MapTile)->Location, Vector2(36, 21));

  const std::string ruin = known.Labels[LabelTypes::Name];
  EXPECT_NE(ruin, "");
  known.SetItem(At(36, 22));  // a list uses its rows again
  // Empty at once, so the ruin's name doesn't stand there while the new tile is on its way.
  EXPECT_EQ(*known.Labels[LabelTypes::Name], "");
  EXPECT_TRUE(Until([&] { return !known.RequestingTile; }));
  EXPECT_NE(*known.Labels[LabelTypes::Name], "") << "the land's, where nothing stands";
  known.SetItem(At(3, 3));

  // Forgetting the map's part leaves the rows alone, whose records serve other places then.
  MapData::MainTileContainer().Clear();
  EXPECT_EQ((*known.MapTile)->Location, Vector2(3, 3));
}

TEST_F(BaseReportViewTest, DoesNotWaitForWhatTheServerRefuses) {
  world.game.Refuse<Server::TileListRequest>();
  BaseReportView& row = Row(At(44, 29));
  ASSERT_TRUE(row.RequestingTile);
  // A refusal brings no tile, so it has to end the waiting itself.
  EXPECT_TRUE(Until([&] { return !row.RequestingTile; }));
}

TEST_F(BaseReportViewTest, ShowsWhatHappensThereUntilOtherReportsAreListed) {
  BaseReportView& row = Row(At(44, 29));
  EXPECT_TRUE(Until([&] { return !row.RequestingTile; }));
  MapData::MainTileContainer().Clear();
  // The map is cleared after the push as well, so the level read afterwards can only come from
  // what the row keeps.
  auto change = [&](int level) {
    server.Push(Server::RegionResponse{
        .mapRegion = Server::MapDataRegion{.fullTiles = {Ruin(44, 29, level)}},
        .isBroadcast = true});
    MapData::MainTileContainer().Clear();
  };
  change(5);
  EXPECT_EQ((*row.Base)->UpgradeLevel, 5);
  // Takes the request from when the row was made, so that the next one found is new.
  Asked();
  // New reports make a row that is still shown ask for its place again, although it has a tile.
  server.Push(Server::UpdatePlayerReports{.type = ReportTypes::BaseSpawned});
  EXPECT_THAT(Asked(), ElementsAre(IntVector2{44, 29})) << "the row is still shown";
}

}  // namespace
