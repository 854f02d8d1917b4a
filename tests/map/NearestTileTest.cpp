/*
 * Checks how the nearest fitting tile is found, for a quest or for any test on tiles. MapFacts
 * searches in rings around the player's city, and QuestNavigation builds on such a search and
 * selects the result on the map. If the tile has to come from the server, the result arrives later
 * through a callback and the selection. The tests therefore wait for one of these instead of
 * reading a return value.
 */
#include "map/land/NearestTile.h"

#include "MapTest.h"
#include "enums/Entities.h"
#include "enums/PrerequisiteTypes.h"
#include "protocol/Map.h"
#include "views/quests/QuestNavigation.h"

namespace {

class NearestTileTest : public MapTest {
 protected:
  static MapFacts::TileTest Is(Entities type) {
    return {kNoOwner, [type](const Tile& tile) { return tile.BuildingType == type; }};
  }
};

TEST_F(NearestTileTest, ItIsFoundRingByRingAroundTheCity) {
  OpenMap();
  std::vector<IntVector2> asked;
  // The test refuses each tile, so the search runs to its end and the order can be read off. Ring
  // 1 has 8 cells and ring 2 has 16, 24 together; the city itself is not asked about. Each ring
  // starts at low x and high y, goes along x first and then down in y.
  MapFacts::GetNearestToPlayer({kNoOwner,
                                [&](const Tile& tile) {
                                  asked.push_back({tile.X, tile.Y});
                                  return false;
                                }},
                               2);
  ASSERT_EQ(asked.size(), 24u);
  EXPECT_EQ(asked[0], (IntVector2{39, 26}));
  EXPECT_EQ(asked[2], (IntVector2{41, 26}));
  EXPECT_EQ(asked[4], (IntVector2{41, 24}));
  EXPECT_EQ(asked[8], (IntVector2{38, 27}));
  // The ark at (36, 20) is 4 cells away in x and 5 in y, so it lies in ring 5. The search with 0
  // reaches it, the one with 3 stops short.
  EXPECT_EQ(MapFacts::GetNearestToPlayer(Is(Entities::Ark), 0)->Location, (Vector2{36, 20}));
  EXPECT_FALSE(MapFacts::GetNearestToPlayer(Is(Entities::Ark), 3));
}

TEST_F(NearestTileTest, LandIsSoughtWhereItCanBeTaken) {
  OpenMap();
  constexpr int kLevel = 4;
  const auto isLevel = [](const Tile& tile) { return tile.LandLevel() == kLevel; };
  // Its terrain is given to the tiles pushed below, so that they differ from a good result by
  // their owner or building and not by their land.
  const Ref<Tile> land = MapFacts::GetNearestToPlayer({kNoOwner, isLevel}, 20);
  ASSERT_TRUE(land);
  // Nearer lie the edges of somebody's monument, and land of the player's own.
  Server::MapDataRegion region{
      .xMin = 39, .yMin = 27, .xMax = 41, .yMax = 30, .playerIdTable = {"6", "1"}};
  for (int x = 39; x <= 41; ++x) {
    for (int y = 27; y <= 30; ++y) {
      // Row 27 is the player's own land, index 2 or "1". Rows 28 to 30 form a 3 x 3 monument of
      // "6" around (40, 29).
      const bool isMonument = y > 27;
      region.fullTiles.push_back({.position = Server::Coord{.x = x, .y = y},
                                  .terrainType = land->Terrain,
                                  .playerIdIndex = isMonument ? 1 : 2,
                                  .isLargeBuilding = isMonument,
                                  .largeBuildingPosition = Server::Coord{.x = 40, .y = 29}});
    }
  }
  server.Push(Server::RegionResponse{.mapRegion = region, .lastUpdate = 1});
  QuestNavigation::ShowMe(
      Server::Prerequisite{.prerequisiteType = PrerequisiteTypes::CaptureLand, .level = kLevel});
  ASSERT_TRUE(Until([] { return bool(Map().selection->Selected()); }));
  // A copy, so it still holds the first result after the selection is removed and the tile has
  // changed.
  const Tile found = *Map().selection->Selected();
  EXPECT_EQ(found.LandLevel(), kLevel);
  EXPECT_FALSE(Grid::Region(region).Contains(found.X, found.Y));
  EXPECT_TRUE(found.TouchesLinkableLand());

  const Vector2 place = found.Location;
  region = {.xMin = found.X, .yMin = found.Y, .xMax = found.X, .yMax = found.Y};
  // The tile just found becomes protected, so the same search now has to pass it over.
  region.fullTiles = {{.position = Server::Coord{found.X, found.Y},
                       .terrainType = land->Terrain,
                       .isProtected = true}};
  // Without this the wait below would be satisfied at once by the old selection.
  Map().selection->RemoveSelection();
  server.Push(Server::RegionResponse{.mapRegion = region, .lastUpdate = 2});
  QuestNavigation::ShowMe(
      Server::Prerequisite{.prerequisiteType = PrerequisiteTypes::CaptureLand, .level = kLevel});
  ASSERT_TRUE(Until([] { return bool(Map().selection->Selected()); }));
  EXPECT_NE(Map().selection->Selected()->Location, place) << "nobody may fight there";
}

/// Some of the land around the city may still be on its way when the city is there.
TEST_F(NearestTileTest, ItIsFoundFromWhereverThePlayerLooks) {
  // Both places are far from the city, while the tile sought is 10 cells west of it: the search
  // must start from the city and not from the camera.
  for (const Vector2 from : {Vector2{60, 25}, {40, 75}}) {
    OpenMap(MapViewPageParameters{.DesiredFocusPoint = from});
    Map().selection->RemoveSelection();
    // Stays empty until the callback has run, which tells "not yet" from "no".
    std::string answer;
    QuestNavigation::SelectMapTile({kNoOwner,
                                    [](const Tile& tile) {
                                      return tile.Location == Vector2{30, 25};
                                    }},
                                   {kNoOwner, [&](bool is) { answer = is ? "yes" : "no"; }});
    EXPECT_TRUE(Until([&] { return !answer.empty(); }));
    ASSERT_EQ(answer, "yes") << from.x;
    EXPECT_TRUE(Until([] { return bool(Map().selection->Selected()); }));
  }
}

TEST_F(NearestTileTest, WhatAQuestNeedsTheServerFinds) {
  OpenMap();
  std::string answer;
  const Callback<void(bool)> found{kNoOwner, [&](bool is) { answer = is ? "yes" : "no"; }};
  world.game.On<Server::MapDataForQuestRequest>(
      [](PacketServer::Client& client, const Server::MapDataForQuestRequest&) {
        client.Push(Server::MapDataForQuestResponse{.locations = {{.x = 60, .y = 25}}});
      });
  // The request is held back, so the answer can only come after the line has been lost and
  // restored. Until then the call has no tile to return.
  world.game.Hold<Server::MapDataForQuestRequest>();
  EXPECT_FALSE(MapFacts::GetNearestForQuest(Is(Entities::DarkShrine), Quests(7), found));
  LoseLine();
  EXPECT_TRUE(Until([] { return bool(Map().selection->Selected()); }));
  EXPECT_EQ(Map().selection->Selected()->BuildingType, Entities::DarkShrine);
  EXPECT_EQ(answer, "yes");
  // The answer still reads "yes" from before, so a refusal has to call back with false to change
  // it; silence would leave the quest waiting.
  world.game.Refuse<Server::MapDataForQuestRequest>();
  MapFacts::GetNearestForQuest(Is(Entities::Horde), Quests(7), found);
  EXPECT_TRUE(Until([&] { return answer == "no"; }));
}

}  // namespace
