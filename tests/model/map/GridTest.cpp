/*
 * Checks the arithmetic of the map: cells to chunks, keys and world positions and back, and the
 * rectangles called regions. The functions are pure, so each test stands alone and needs no
 * server.
 */
#include "model/map/Grid.h"

#include <gmock/gmock.h>

#include "model/map/MapData.h"

namespace {

using Region = Grid::Region;

TEST(Grid, ChunksHoldTheirCellsOnBothSidesOfZero) {
  struct Case {
    IntVector2 cell, chunk;
  } cases[] = {{{0, 15}, {0, 0}},
               {{-1, -16}, {-1, -1}},
               {{16, -17}, {1, -2}},
               {{100, -100}, {6, -7}},
               {{-4096, 4095}, {-256, 255}}};
  // Chunks are 16 cells wide and division rounds down, not towards zero: -16 belongs to chunk -1,
  // -17 to -2 and -100 to -7.
  for (auto [cell, chunk] : cases) {
    EXPECT_EQ(Grid::GridToChunk(cell.x, cell.y), chunk) << ToText(cell);
    EXPECT_TRUE(Region::FromChunk(chunk).Contains(cell.x, cell.y)) << ToText(cell);
  }
  EXPECT_EQ(ToText(Region::FromChunk({-1, 0})), "-16,0--1,15 [16x16]");
}

TEST(Grid, KeysAreThoseOfTheCells) {
  // Coordinates are shifted by 4096 to be non-negative, and one of them is multiplied by 65536:
  // 4096 * 65536 + 4096 = 268439552.
  EXPECT_EQ(MapData::GridToHash(0, 0), 268439552);
  EXPECT_EQ(MapData::GridToHash(-4096, -4096), 0);
  for (IntVector2 cell : {IntVector2{0, 0}, {-1, 5}, {3000, -3000}, {-4096, 28671}}) {
    EXPECT_EQ(MapData::HashToGrid(MapData::GridToHash(cell.x, cell.y)), cell);
  }
  EXPECT_EQ(MapData::CoordToRandom(-8, -5, 4), 2);
  EXPECT_EQ(MapData::CoordToRandom(-8, -5, 0), 0);
}

TEST(Grid, PlacesInTheWorldBelongToTheNearestCell) {
  using enum Grid::TileShape;
  EXPECT_EQ(Grid::PositionToGridReference(1.81f, -1.82f), (IntVector2{0, -1}));
  EXPECT_EQ(Grid::PositionToGridReference(1.82f, -1.81f), (IntVector2{1, 0}));
  for (IntVector2 cell : {IntVector2{0, 0}, {7, 4}, {-3, 5}}) {
    const Vector3 at = Grid::GridReferenceToPosition(cell.x, cell.y, Hexagonal);
    EXPECT_EQ(Grid::PositionToGridReference(at.x, at.z, Hexagonal), cell) << ToText(cell);
  }
}

TEST(Grid, RegionsMoveIntoOthersAndGrowToMultiples) {
  Region region(-3, 6, 0, 9);
  // Ten columns don't fit into nine, so the region must stay untouched.
  EXPECT_FALSE(region.StayWithin({0, 8, 0, 20}));
  EXPECT_EQ(region, Region(-3, 6, 0, 9));
  EXPECT_TRUE(region.StayWithin({0, 20, -20, 5}));
  EXPECT_EQ(region, Region(0, 9, -4, 5));
  // Both bounds move outwards to multiples: 9 becomes 16, and -4 to 5 becomes -6 to 6.
  region.GrowAlign(8, 3);
  EXPECT_EQ(region, Region(0, 16, -6, 6));
  EXPECT_TRUE(region.Overlaps({16, 20, 6, 9}));
  EXPECT_FALSE(region.Overlaps({17, 20, 0, 9}));
}

TEST(Grid, TheOverviewIsADiamond) {
  const Region region(10, 29, -5, 14);
  EXPECT_EQ(Grid::MapLocationToSquareUV({10, -5}, region, false), (Vector2{0.5f, 0}));
  // The far corner is one past the last cell, (29, 14).
  EXPECT_EQ(Grid::MapLocationToSquareUV({30, 15}, region, false), (Vector2{0.5f, 1}));
  const Vector2 place{13, 9};
  const Vector2 shown = Grid::MapLocationToSquareUV(place, region, false);
  EXPECT_NEAR((Grid::SquareUVToMapLocation(shown, region, false) - place).Length(), 0, 1e-4f);
}

}  // namespace
