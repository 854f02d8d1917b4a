/*
 * Checks the two steps that turn a tile's surroundings into edge flags: comparing its terrain with
 * that of the eight cells around it, and dropping corners that lack support from their sides.
 */
#include "views/tiles/TileEdges.h"

#include <gtest/gtest.h>

#include "enums/Terrains.h"
#include "model/map/TileContainer.h"

namespace {

TEST(TileEdgesTest, OnlyNeighboursOfTheSameTerrainCount) {
  TileContainer map(16, 16);
  const Ref<Tile> middle = map.AddTile(5, 5);
  middle->Terrain = Terrains::Water;
  EXPECT_EQ(TileEdges::GetMatchingEdges(*middle, map), Edges::None) << "nothing is loaded";
  const std::pair<IntVector2, Edges> neighbours[] = {
      {{6, 5}, Edges::North},     {{6, 4}, Edges::NorthEast}, {{5, 4}, Edges::East},
      {{4, 4}, Edges::SouthEast}, {{4, 5}, Edges::South},     {{4, 6}, Edges::SouthWest},
      {{5, 6}, Edges::West},      {{6, 6}, Edges::NorthWest}};
  // Each neighbour is put back to Lava at the end of its round, so exactly one can match at a time
  // and the result must be that single flag.
  for (const auto& [cell, edge] : neighbours) {
    const Ref<Tile> tile = map.AddTile(cell.x, cell.y);
    tile->Terrain = Terrains::Lava;
    EXPECT_EQ(TileEdges::GetMatchingEdges(*middle, map), Edges::None);
    tile->Terrain = Terrains::Water;
    EXPECT_EQ(TileEdges::GetMatchingEdges(*middle, map), edge);
    tile->Terrain = Terrains::Lava;
  }
}

TEST(TileEdgesTest, CornersBesideOtherTerrainAreLeftOut) {
  // A corner survives only if both sides next to it are set. 1 + 2 gives 1 because 4 is missing,
  // while 1 + 2 + 4 stays 7. Without 1, the corners 2 and 128 both go, so 254 becomes 124.
  for (auto [edges, simple] : {std::pair(0, 0),
                               {255, 255},
                               {1 + 2, 1},
                               {1 + 2 + 4, 7},
                               {2, 0},
                               {64 + 128, 64},
                               {1 + 64 + 128, 193},
                               {255 - 1, 254 - 2 - 128}}) {
    EXPECT_EQ(int(TileEdges::SimplifyEdges(Edges(edges))), simple) << edges;
  }
}

}  // namespace
