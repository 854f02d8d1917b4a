/*
 * Opens the world map against a test server and checks which tiles get views, what is asked of the
 * server and what is kept between visits. Most tests open the page, push a change as the server
 * would or call MapFacts, let frames pass and then look at the views, the camera or the requests
 * that were sent. Answers and views come only as frames run, so a check right after a push would
 * still see the old state. Tile data, the place last looked at and the teleport mode live outside
 * the page, which is why several tests leave the map and come back.
 */
#include "map/land/MapView.h"

#include <gmock/gmock.h>

#include "MapTest.h"
#include "engine/widgets/Text.h"
#include "enums/Entities.h"
#include "enums/MapActivityAlertTypes.h"
#include "enums/Teleports.h"
#include "enums/Terrains.h"
#include "enums/TileStates.h"
#include "model/alliance/AllianceState.h"
#include "model/map/MapData.h"
#include "model/player/Player.h"
#include "protocol/Alliance.h"
#include "protocol/Map.h"
#include "ui/pages/GlobalSpinner.h"
#include "views/tiles/TilePool.h"

namespace {

using enum GuiPageIdentifier;

class MapViewTest : public MapTest {
 protected:
  /// The server tells of land that somebody has taken.
  void PushOwner(IntVector2 cell, const std::string& player) {
    // The region is the single cell, with both ends inclusive, so no neighbour is touched.
    Server::MapDataRegion region{.xMin = cell.x, .yMin = cell.y, .xMax = cell.x, .yMax = cell.y};
    region.playerIdTable = {player};
    // The terrain is taken from the tile that is already known, so that only the owner changes;
    // the tile must have been loaded before. playerIdIndex counts from one: 1 is the first entry
    // of playerIdTable.
    region.fullTiles = {{.position = Server::Coord{.x = cell.x, .y = cell.y},
                         .terrainType = MapData::MainTileContainer().GetTile(cell)->Terrain,
                         .playerIdIndex = 1}};
    server.Push(Server::RegionResponse{.mapRegion = region, .lastUpdate = 1});
  }
  void LeaveAndComeBack() {
    MenuSystem::CloseAllPages();
    Frames(2);
    OpenMap();
  }
};

TEST_F(MapViewTest, ItOpensAtTheCityAndThenWhereThePlayerWas) {
  OpenMap();
  EXPECT_EQ(Middle(), (IntVector2{40, 25}));
  ASSERT_TRUE(View(40, 25));
  EXPECT_EQ(View(40, 25)->Tile->BuildingType, Entities::City);
  EXPECT_TRUE(View(40, 25)->Content);
  // Views reach 11 cells from the city at (40, 25): 40 - 11 = 29 and 25 - 11 = 14 on one side, 51
  // and 36 on the other. The two cells checked next are 12 away, one in x and one in y.
  EXPECT_TRUE(View(29, 14) && View(51, 36)) << "so far he sees";
  EXPECT_FALSE(View(28, 25) || View(40, 37));

  MapFacts::ViewCoordinates({.DesiredFocusPoint = {60, 50}});
  LeaveAndComeBack();
  EXPECT_EQ(Middle(), (IntVector2{60, 50}));
  EXPECT_FALSE(View(40, 25)) << "it is far away";
  // The place survives closing the page but must not survive the session, even though the same
  // player logs in again.
  BeginAnew();
  LeaveAndComeBack();
  EXPECT_EQ(ToText(Middle()), ToText(IntVector2{40, 25})) << "another player knows nothing of that";
}

TEST_F(MapViewTest, APlaceThatIsShownWhileItOpensComesBeforeTheCity) {
  bool isShown = false;
  MenuSystem::MoveToPage(
      {s_menu_main_map},
      {.whenShown = {kNoOwner, [&](GuiPage&) {
                       // The focus is set inside whenShown, so it competes with the map's own
                       // first move to the city.
                       MapFacts::ViewCoordinates({.DesiredFocusPoint = {60, 50}});
                       isShown = true;
                     }}});
  ASSERT_TRUE(Until([&] { return isShown; }));
  // Enough frames for a late jump to the city to happen, which would then fail the check.
  Frames(20);
  EXPECT_EQ(ToText(Middle()), ToText(IntVector2{60, 50}));
}

TEST_F(MapViewTest, AllThatIsInSightIsShown) {
  for (const Vector2 screen : {Vector2{1024, 768}, {1280, 720}, {1680, 720}}) {
    Screen::size = screen;
    OpenMap();
    // At full zoom the tiles are at their smallest and the most cells are in sight, which is the
    // hardest case for VisibleArea.
    Map().mapCamera->ForceToFullZoom();
    Frames(5);
    const Grid::Region shown = Map().VisibleArea();
    // The corners are farthest from the middle of the screen; if their cells lie in the region,
    // those between them do as well.
    for (const Vector2 corner : {Vector2{1, 1}, {screen.x - 1, 1}, {1, screen.y - 1}, screen}) {
      const IntVector2 cell = Map().mapCamera->CellAt(corner);
      EXPECT_TRUE(shown.Contains(cell.x, cell.y)) << screen.x << ": " << ToText(cell);
    }
  }
}

TEST_F(MapViewTest, LandThatOpensToThePlayerIsShownAtOnce) {
  // Sets how far east the player's land reaches. With 43, cell (45, 25) is closed; with 99 it is
  // open, and its view has to appear although the camera has not moved.
  const auto open = [this](int xMax) {
    PushMe([=](Server::Player& me) { me.mapBounds = Server::Region{.xMax = xMax, .yMax = 99}; });
  };
  open(43);
  OpenMap();
  EXPECT_FALSE(View(45, 25));
  open(99);
  Frames(20);
  EXPECT_TRUE(View(45, 25));
}

TEST_F(MapViewTest, TheServerIsAskedAnewWhenItHasLostTrackOrTellsOtherThings) {
  // Runs up to 40 frames of 0.05, about two seconds of game time, and takes the first region
  // request it finds. Called in a loop, it drains what is still coming: the loop ends only after a
  // whole round without a request, so that the next one can be put down to the push that follows.
  const auto isAsked = [this] {
    for (int i = 0; i < 40; ++i) {
      Frames(1, 0.05);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      if (world.game.Take<Server::RegionRequest>()) return true;
    }
    return false;
  };
  OpenMap();
  ASSERT_TRUE(Until([] { return bool(AllianceState::me); }));
  // Read before the first push, because the second one must name the same alliance after the
  // player has been removed from it.
  const std::string alliance = Me().AllianceId;
  while (isAsked()) continue;
  server.Push(Server::AllianceMemberUpdate{.allianceId = alliance, .membersRemoved = {"1"}});
  EXPECT_TRUE(isAsked()) << "expelled";
  while (isAsked()) continue;
  server.Push(Server::AllianceMemberUpdate{.allianceId = alliance,
                                           .membersUpdated = {{.playerId = "1", .memberRank = 5}}});
  EXPECT_TRUE(isAsked()) << "taken in";

  MenuSystem::CloseAllPages();
  Frames(2);
  // With the scene unloaded there is no map to hear the call below. The wish to ask again has to
  // be remembered until a new map opens.
  GuiPageLoader::UnloadScene(*GuiPageLoader::GetLoadedPage(s_menu_main_map));
  while (isAsked()) continue;
  MapFacts::ReRequestVisibleArea();  // as after a break of the line
  OpenMap();
  EXPECT_TRUE(isAsked());
}

TEST_F(MapViewTest, WhatTheServerRefusesIsAskedForAgainWhenThePlayerMoves) {
  world.game.Refuse<Server::RegionRequest>();
  // OpenMap would not do here: it waits until the tile in the middle is known, and a refused
  // request brings none.
  MenuSystem::MoveToPage({s_menu_main_map});
  server.Next<Server::RegionRequest>();
  EXPECT_TRUE(Until([] { return !GlobalSpinner::IsActive(); })) << "he does not wait for that";
  // One cell further is enough to have the refused land requested again.
  Map().mapCamera->SnapToCell({41, 25});
  server.Next<Server::RegionRequest>();
}

TEST_F(MapViewTest, ViewsAreBuiltAnewWhereSomethingHasChanged) {
  OpenMap();
  // Those whose land is in sight.
  for (const char* owner : {"2", "3", "4", "5"}) {
    // Views may be built again when the records of these owners arrive. Waiting for them keeps
    // such late changes out of the list below.
    ASSERT_TRUE(Until([=] {
      const Ref<Player> player = PlayerState::GetPlayer(owner, false);
      return player && player->HeroInfo;
    })) << owner;
  }
  ASSERT_TRUE(Until([this] { return IsComplete(); }));
  std::vector<IntVector2> built;
  Map().tiles->Shown += {kNoOwner, [&](const SimpleTileView& view) {
                           built.push_back({view.Tile->X, view.Tile->Y});
                         }};
  // Neither an empty list of movements nor a notice about unchanged tiles may rebuild a view.
  server.Push(Server::SquadMovements());
  MapData::onTilesChanged(Map().VisibleArea());
  Frames(5);
  EXPECT_TRUE(built.empty()) << "all looks as it did";

  const IntVector2 taken{37, 22};
  PushOwner(taken, "2");
  Frames(5);
  EXPECT_EQ(View(37, 22)->Tile->PlayerId, "2");
  for (const IntVector2 cell : built) {
    // The larger of the two distances is taken, so diagonal neighbours count: around (37, 22) that
    // allows x from 36 to 38 and y from 21 to 23.
    EXPECT_LE(std::max(std::abs(cell.x - taken.x), std::abs(cell.y - taken.y)), 1)
        << ToText(cell) << " does not border on it";
  }
  EXPECT_THAT(built, testing::Contains(taken));
}

TEST_F(MapViewTest, OverlaysAreSetUpAFewInEachFrame) {
  OpenMap();
  int asked = 0, added = 0;
  // The handler returns whether it has put something on the tile. Only those answers count against
  // the limit per frame; tiles without a building are asked about but cost nothing.
  Map().SetUpOverlays = {kNoOwner, [&](const SimpleTileView& view) {
                           ++asked;
                           const bool hasOne = view.Tile->BuildingType != Entities::None;
                           added += hasOne;
                           return hasOne;
                         }};
  Map().FlushTiles();
  // Goes on until the map is complete and a frame has added nothing more, comparing the total
  // before and after each frame.
  for (int before = 0; !IsComplete() || added > before;) {
    before = added;
    Frames(1);
    EXPECT_LE(added - before, 3);
  }
  Frames(50);
  // Each view must have been asked about at least once, or some would be left without their
  // overlay.
  EXPECT_GE(asked, Map().tiles->Count());
  // With three or fewer in all, the limit in the loop could never have been exceeded and the test
  // would prove nothing.
  EXPECT_GT(added, 3);
}

TEST_F(MapViewTest, WhatHappensAtATileIsToldThere) {
  OpenMap();
  // Returns the first active object named "alert", or an empty handle if the place is out of
  // sight.
  const auto alert = [this](int x, int y) {
    server.Push(Server::MapActivityAlert{.location = Server::Coord{.x = x, .y = y},
                                         .type = MapActivityAlertTypes::Captured});
    Frames(2);
    return Search("alert", SceneObject::Inactive::Skipped);
  };
  EXPECT_FALSE(alert(90, 90)) << "nobody sees that";
  const Handle<SceneObject> told = alert(38, 25);
  ASSERT_TRUE(told);
  EXPECT_EQ(*told->GetInChildren<Text>()->text, "Land captured");
  // All views are dropped while the alert is still showing; it has to outlast them and vanish
  // later by itself.
  Map().FlushTiles();
  Frames(1);
  EXPECT_TRUE(told) << "it does not hang on the view";
  EXPECT_TRUE(Until([&] { return !told; }));

  const Handle<SceneObject> late = alert(38, 25);
  ASSERT_TRUE(late);
  LeaveAndComeBack();
  EXPECT_FALSE(late) << "that is over";
}

TEST_F(MapViewTest, TheServerIsAskedWhereTheCityMayGo) {
  // Earlier requests may still be on their way.
  const auto isAsked = [this](bool forTeleport) {
    return Until([&] {
      const auto request = world.game.Take<Server::RegionRequest>();
      return request && (request->validateTeleportType != Teleports()) == forTeleport;
    });
  };
  OpenMap();
  MapFacts::ViewCoordinates(
      {.DesiredFocusPoint = {40, 25}, .TeleportType = Teleports::AdvancedTeleport});
  EXPECT_TRUE(isAsked(true)) << "though that land is known";
  EXPECT_TRUE(Until([this] { return IsComplete() && View(43, 29)->Tile->CanTeleportTo; }));
  EXPECT_FALSE(View(40, 25)->Tile->CanTeleportTo);
  // An ordinary request made during the mode must also carry the teleport type; otherwise its
  // answer would overwrite CanTeleportTo with false.
  bool isAnswered = false;
  MapData::RequestRegionMapData({43, 29}, {kNoOwner, [&] { isAnswered = true; }});
  EXPECT_TRUE(Until([&] { return isAnswered; }));
  EXPECT_TRUE(MapData::MainTileContainer().GetTile(43, 29)->CanTeleportTo) << "whoever asks";

  MapFacts::CancelTeleportMode(false);
  EXPECT_EQ(*MapFacts::InTeleportType, Teleports());
  EXPECT_TRUE(isAsked(false));
  EXPECT_TRUE(Until([this] { return IsComplete() && !View(43, 29)->Tile->CanTeleportTo; }));
  LeaveAndComeBack();
  EXPECT_EQ(*MapFacts::InTeleportType, Teleports()) << "the page is not opened for that again";
}

TEST_F(MapViewTest, LandThatCantBeTakenIsDarkerWhileThePlayerWantsIt) {
  OpenMap();
  // A reference, so each check below reads the colour the material has at that moment.
  const Colour& shade = TilePool::Instance->nonCapturableMaterial.colour;
  EXPECT_EQ(shade, Map().darkenedColour);
  Map().ToggleCapturableTileView();
  EXPECT_EQ(shade, Colour());
  EXPECT_FALSE(MapData::ShowLinkedLand());
  MapFacts::ViewCoordinates(
      {.DesiredFocusPoint = {40, 25}, .TeleportType = Teleports::AdvancedTeleport});
  EXPECT_EQ(shade, Map().darkenedColour) << "the possible places stand out";
  Map().UpdateCapturableTileView(true);
  EXPECT_FALSE(MapData::ShowLinkedLand()) << "that is for later";
  MapFacts::CancelTeleportMode(false);
  EXPECT_EQ(shade, Colour());
}

TEST_F(MapViewTest, AKeptRegionIsShownAsItWas) {
  OpenMap();
  MapFacts::ViewCoordinates({.DesiredFocusPoint = {60, 50}});
  // From 10 to 20 is 11 cells each way, 121 in all, with (15, 15) in the middle. Without the outer
  // ring 9 x 9 = 81 remain to be shown.
  Server::MapDataRegion region{.xMin = 10, .yMin = 10, .xMax = 20, .yMax = 20};
  region.playerIdTable = {"1"};
  for (int x = 10; x <= 20; ++x) {
    for (int y = 10; y <= 20; ++y) {
      region.fullTiles.push_back({.position = Server::Coord{.x = x, .y = y},
                                  .terrainType = Terrains::None,
                                  .playerIdIndex = 1});
    }
  }
  OpenMap(MapViewPageParameters::OfSnapshot(region));
  EXPECT_EQ(Middle(), (IntVector2{15, 15}));
  EXPECT_EQ(Map().tiles->Count(), 81) << "without the outermost cells";
  // playerIdIndex 1 leads to "1", the player himself, so the kept land counts as his.
  EXPECT_EQ(View(15, 15)->Tile->OccupiedBy, TileStates::Mine);
  EXPECT_FALSE(OverlaySystem::IsOpen(s_overlay_main_menu_bar));
  // A kept region is only for looking at, so a tap selects nothing.
  TapCell(15, 15);
  EXPECT_FALSE(Map().selection->Selected());

  // Going to a place on the real map ends the kept view: selecting, the menu bar and taps have to
  // come back together.
  MapFacts::ViewCoordinates({.DesiredFocusPoint = {40, 25}, .SelectTile = true});
  EXPECT_TRUE(Until([] { return bool(Map().selection->Selected()); }));
  EXPECT_TRUE(Until([] { return OverlaySystem::IsOpen(s_overlay_main_menu_bar); }));
  EXPECT_FALSE(Map().BookmarkPreview());
  TapCell(38, 25);
  EXPECT_EQ(Map().selection->Selected()->Location, (Vector2{38, 25})) << "taps work again";
}

TEST_F(MapViewTest, AfterAKeptRegionThePlayerIsWhereHeWas) {
  OpenMap();
  MapFacts::ViewCoordinates({.DesiredFocusPoint = {60, 50}});
  OpenMap(MapViewPageParameters::OfSnapshot(
      {.xMin = 10, .yMin = 10, .xMax = 14, .yMax = 14, .packedTiles = {98}}));
  // The middle of the kept region is (12, 12). It must not replace (60, 50) as the place the map
  // returns to.
  LeaveAndComeBack();
  EXPECT_EQ(Middle(), (IntVector2{60, 50}));
}

}  // namespace
