/*
 * Drags, snaps and zooms the camera of an open world map and checks where its cells then lie on
 * the screen.
 */
#include "map/camera/MapCamera.h"

#include "MapTest.h"

namespace {

using MapCameraTest = MapTest;

TEST_F(MapCameraTest, TheGroundFollowsTheFingerWithinThePlayersMap) {
  OpenMap();
  const Vector2 city = OnScreen(40, 25);
  finger.Down(city);
  Frames(1);
  for (const Vector2 to : {Vector2{700, 300}, {800, 200}}) {
    finger.Move(to);
    Frames(1);
    // The finger went down on the city, so cell (40, 25) has to stay within two pixels of it at
    // each step.
    EXPECT_LT((OnScreen(40, 25) - to).Length(), 2) << "after the first step";
  }
  finger.Up();
  Frames(60);
  EXPECT_FALSE(Map().selection->Selected()) << "that was no tap";
  for (const Vector2 place : {Vector2{-40, -40}, {500, 30}}) {
    Map().mapCamera->SnapToCell(place);
    Frames(60);
    const IntVector2 at = Middle();
    EXPECT_TRUE(PlayerState::me->MapBounds.Contains(at.x, at.y)) << ToText(at);
  }
}

TEST_F(MapCameraTest, TilesAreAsLargeOnEveryScreen) {
  OpenMap();
  // One cell more in x and one less in y lies straight to the right, so the difference in x is the
  // width of one tile.
  const auto tileWidth = [] { return OnScreen(41, 24).x - OnScreen(40, 25).x; };
  EXPECT_NEAR(tileWidth(), 160, 1);
  Screen::size = Vector2{1280, 960};
  Frames(1);
  EXPECT_NEAR(tileWidth(), 160, 1);
  Map().mapCamera->ForceToFullZoom();
  Frames(1);
  EXPECT_NEAR(tileWidth(), 160 / Map().mapCamera->ZoomAmount, 1);
  EXPECT_GT(Map().mapCamera->ZoomAmount, 1.0f);
}

}  // namespace
