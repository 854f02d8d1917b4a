/*
 * Checks how a tile gets chosen and let go, by a tap or by a view request, and what follows from
 * it: the panel, the request to the server, the question to a player who teleports. The fixture
 * writes both selection events into one string, "+" for chosen and "-" for let go, so their order
 * can be tested as well. Each test acts on the map and then takes that string.
 */
#include "map/land/TileSelection.h"

#include <gmock/gmock.h>

#include "MapTest.h"
#include "enums/Entities.h"
#include "enums/Teleports.h"
#include "enums/Terrains.h"
#include "model/bases/TeleportDialogParameters.h"
#include "model/map/TileInfoDialogParameters.h"
#include "net/SessionEvents.h"
#include "protocol/Map.h"
#include "views/context/ContextUIManager.h"

namespace {

using enum GuiPageIdentifier;

class TileSelectionTest : public MapTest {
 protected:
  TileSelectionTest() {
    TileSelection::_onTileSelected += {kNoOwner, [this](const Tile& tile) {
                                         heard += "+" + ToText(IntVector2{tile.X, tile.Y});
                                       }};
    TileSelection::_onTileDeselected += {kNoOwner, [this](const Tile& tile) {
                                           heard += "-" + ToText(IntVector2{tile.X, tile.Y});
                                         }};
    // Opened after the listeners are added, so that a selection made while the map opens is heard
    // too.
    OpenMap();
  }
  // Taking also empties the string, so the next expectation sees just what came after this call.
  std::string TakeHeard() { return std::exchange(heard, ""); }
  std::string Cell(int x, int y) const { return ToText(IntVector2{x, y}); }
  // A place on the screen means something only once the camera has stopped.
  void Settle() {
    EXPECT_TRUE(Until([] { return !Map().mapCamera->IsMoving(); }));
  }
};

TEST_F(TileSelectionTest, ATapChoosesATileAndOpensItsPanel) {
  TapCell(38, 25);
  EXPECT_EQ(TakeHeard(), "+" + Cell(38, 25));
  const auto* panel = Shown<TileInfoDialogParameters>(s_overlay_map_tile_info);
  ASSERT_TRUE(panel);
  EXPECT_EQ(panel->tileData->Location, (Vector2{38, 25}));
  EXPECT_NE(panel->tileData, MapFacts::GetTile(38, 25)) << "the map uses its records again";
  EXPECT_EQ(server.Next<Server::RequestDetailedTileInfo>().location->x, 38);
  Settle();
  // 1280 * 0.625 is 800, so x may lie from 792 to 808, well right of the middle at 640.
  EXPECT_NEAR(OnScreen(38, 25).x, 1280 * 0.625f, 8) << "beside the panel";

  Map().FlushTiles();
  EXPECT_TRUE(Until([this] { return IsComplete(); }));
  TapCell(38, 25);
  EXPECT_EQ(TakeHeard(), "") << "it is chosen already";
  TapCell(39, 26);
  // Had the second tap on (38, 25) asked too, its request would come first here and x would be 38.
  EXPECT_EQ(server.Next<Server::RequestDetailedTileInfo>().location->x, 39)
      << "and not asked again";
  // The old tile is let go before the new one is chosen.
  EXPECT_EQ(TakeHeard(), "-" + Cell(38, 25) + "+" + Cell(39, 26));
  Map().selection->RemoveSelection();
  EXPECT_EQ(TakeHeard(), "-" + Cell(39, 26));
}

TEST_F(TileSelectionTest, ItWaitsForLandThatIsStillToCome) {
  MapFacts::ViewCoordinates({.DesiredFocusPoint = {80, 70}, .SelectTile = true});
  EXPECT_EQ(TakeHeard(), "");
  EXPECT_TRUE(Until([this] { return !heard.empty(); }));
  EXPECT_EQ(TakeHeard(), "+" + Cell(80, 70));

  // This wish is still open when the pages close. If it outlived them, "+" for (5, 5) would follow
  // the "-" below, since reopening only looks there and doesn't set SelectTile.
  Map().selection->SelectTile(5, 5);
  MenuSystem::CloseAllPages();
  Frames(2);
  OpenMap(MapViewPageParameters{.DesiredFocusPoint = {5, 5}});
  EXPECT_EQ(TakeHeard(), "-" + Cell(80, 70)) << "what he wanted then is over";
  TapCell(5, 5);
  EXPECT_EQ(TakeHeard(), "+" + Cell(5, 5));
}

// The camera can't come as near as elsewhere, and must not drift away from there either.
TEST_F(TileSelectionTest, AtTheEdgeOfTheMapATileStaysChosen) {
  MapFacts::ViewCoordinates({.DesiredFocusPoint = {99, 99}, .SelectTile = true});
  EXPECT_TRUE(Until([this] { return !heard.empty(); }));
  Settle();
  // Time enough for a drift to show, after the camera has come to rest.
  Frames(100);
  EXPECT_TRUE(ContextUIManager::Instance->Selected());
}

TEST_F(TileSelectionTest, OfALargeBuildingTheMiddleIsChosen) {
  // Both ends are included: 3 x 3 tiles, each naming (43, 27) as the building's place.
  Server::MapDataRegion region{.xMin = 42, .yMin = 26, .xMax = 44, .yMax = 28};
  for (int x = 42; x <= 44; ++x) {
    for (int y = 26; y <= 28; ++y) {
      region.fullTiles.push_back({.position = Server::Coord{.x = x, .y = y},
                                  .terrainType = Terrains::None,
                                  .isLargeBuilding = true,
                                  .largeBuildingPosition = Server::Coord{.x = 43, .y = 27}});
    }
  }
  server.Push(Server::RegionResponse{.mapRegion = region, .lastUpdate = 1});
  TapCell(44, 26);
  EXPECT_EQ(TakeHeard(), "+" + Cell(43, 27));
}

TEST_F(TileSelectionTest, TheTutorialLeavesOneTileUntilTheSessionEnds) {
  Map().selection->RestrictTileSelection(IntVector2{39, 25});
  TapCell(41, 25);
  EXPECT_EQ(TakeHeard(), "");
  // Resetting the view must not lift the restriction, so the same tap is tried again.
  MapFacts::ResetView();
  EXPECT_TRUE(Until([this] { return IsComplete(); }));
  TapCell(41, 25);
  EXPECT_EQ(TakeHeard(), "") << "the tutorial has done that itself";
  TapCell(39, 25);
  EXPECT_EQ(TakeHeard(), "+" + Cell(39, 25));
  BeginAnew();
  OpenMap();
  // Drops whatever the new session and the opening map have caused, so that the last check hears
  // the tap alone.
  TakeHeard();
  TapCell(41, 25);
  EXPECT_EQ(TakeHeard(), "+" + Cell(41, 25));
}

TEST_F(TileSelectionTest, WhoTeleportsIsAskedAboutThePlace) {
  TapCell(42, 29);
  Shown<TileInfoDialogParameters>(s_overlay_map_tile_info);
  // Hidden first, so that the last check can tell whether the second tap wanted the panel again.
  OverlaySystem::HidePage(s_overlay_map_tile_info);
  MapFacts::ViewCoordinates(
      {.DesiredFocusPoint = {40, 25}, .TeleportType = Teleports::AdvancedTeleport});
  EXPECT_TRUE(Until([this] { return IsComplete(); }));
  TapCell(42, 29);
  const auto* question = Shown<TeleportDialogParameters>(s_dialog_teleport);
  ASSERT_TRUE(question);
  EXPECT_EQ(question->tileData->Location, (Vector2{42, 29})) << "though it was chosen before";
  EXPECT_FALSE(OverlaySystem::IsWanted(s_overlay_map_tile_info));
}

}  // namespace
