#include "map/land/Ground.h"

#include "MapTest.h"
#include "engine/drawing/Painter.h"
#include "enums/Teleports.h"
#include "enums/Terrains.h"
#include "model/map/MapData.h"
#include "protocol/Map.h"

namespace {

/// Looks at the map as it is painted.
class GroundTest : public MapTest {
 protected:
  GroundTest() {
    Screen::SetPainter(&painter);
    OpenMap();
    Map().tiles->Object().SetActive(false);  // what stands there
    OverlaySystem::HideAllPages();
    Frames(10);
  }
  ~GroundTest() override { Screen::SetPainter(nullptr); }

  /// The brightest within a few pixels of a place, which may lie between cells.
  Colour8 At(float x, float y) {
    Frames(1);
    const Vector3 place = Grid::GridReferenceToPosition(x, y);
    const Vector2 at = Map().mapCamera->Camera->WorldToScreen(place).XY();
    Colour8 found{0, 0, 0};
    for (int i = 0; i < 25; ++i) {
      const Colour8 seen = canvas.At(int(at.x) + i % 5 - 2, int(at.y) + i / 5 - 2);
      if (seen.r + seen.g + seen.b > found.r + found.g + found.b) found = seen;
    }
    return found;
  }
  static bool IsGolden(Colour8 c) { return c.r > 220 && c.g > 180 && c.b < 170; }
  static bool IsWhite(Colour8 c) { return c.r > 230 && c.g > 230 && c.b > 220; }

  Picture canvas{640, 360};  // to be quick
  Painter painter{canvas};
};

TEST_F(GroundTest, TheOwnersBorderRunsWhereOtherLandBegins) {
  // The player has all that is no further than two steps from his city at (40, 25).
  EXPECT_TRUE(IsGolden(At(42.47f, 25)));
  EXPECT_TRUE(IsGolden(At(40, 27.47f)));
  EXPECT_TRUE(IsGolden(At(40, 22.53f)));
  EXPECT_TRUE(IsGolden(At(37.53f, 25)));
  EXPECT_FALSE(IsGolden(At(41.47f, 25))) << "both sides are his";
  EXPECT_FALSE(IsGolden(At(44.47f, 25))) << "neither is";
}

/// Each chunk has a mesh of its own, and 48 is the first column of one.
TEST_F(GroundTest, TheLineAroundLandToTakeHasNoRestsBetweenChunks) {
  const auto take = [this](int x) {
    Server::MapDataRegion region{.xMin = x, .yMin = 25, .xMax = x, .yMax = 25};
    region.playerIdTable = {"1"};
    region.fullTiles = {{.position = Server::Coord{.x = x, .y = 25},
                         .terrainType = Terrains::None,
                         .playerIdIndex = 1}};
    server.Push(Server::RegionResponse{.mapRegion = region, .lastUpdate = 1, .isBroadcast = true});
    EXPECT_TRUE(Until([] { return Map().ground->IsComplete(); }));
  };
  const auto hasLine = [this] {  // thin and dashed: lighter than the grass here and there
    bool isLight = false;
    for (int i = -3; i <= 3; ++i) isLight |= At(47.5f, 25 + float(i) / 10).b > 140;
    return isLight;
  };
  Map().mapCamera->SnapToCell({47, 25});
  take(49);
  EXPECT_TRUE(hasLine());
  take(46);
  EXPECT_FALSE(hasLine()) << "both sides can be taken";
}

TEST_F(GroundTest, PossiblePlacesHaveAWhiteBorderUntilOneIsChosen) {
  EXPECT_FALSE(IsWhite(At(42.53f, 25)));
  MapFacts::ViewCoordinates(
      {.DesiredFocusPoint = {40, 25}, .TeleportType = Teleports::AdvancedTeleport});
  ASSERT_TRUE(Until([this] {
    const Ref<Tile> tile = MapFacts::GetTile(43, 25);
    return tile && tile->CanTeleportTo && IsComplete();
  }));
  EXPECT_TRUE(IsWhite(At(42.53f, 25)));
  MapFacts::CancelTeleportMode(false);
  ASSERT_TRUE(Until([this] { return IsComplete() && !MapFacts::GetTile(43, 25)->CanTeleportTo; }));
  EXPECT_FALSE(IsWhite(At(42.53f, 25)));
}

TEST_F(GroundTest, LandOutOfSightLosesThatBorderToo) {
  const auto look = [this](float x, Teleports type) {
    MapFacts::ViewCoordinates({.DesiredFocusPoint = {x, 25}, .TeleportType = type});
    Frames(2);
    EXPECT_TRUE(Until([] { return Map().ground->IsComplete(); }));
  };
  look(40, Teleports::AdvancedTeleport);
  ASSERT_TRUE(Until([this] { return IsWhite(At(42.53f, 25)); }));
  look(60, Teleports::AdvancedTeleport);
  world.game.On<Server::RegionRequest>([](auto&, const auto&) {});  // its answers take their time
  MapFacts::CancelTeleportMode(false);
  look(40, {});
  EXPECT_FALSE(IsWhite(At(42.53f, 25)));
}

}  // namespace
