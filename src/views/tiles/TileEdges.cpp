/*
 * Compares a tile with its eight neighbours and packs the result into bits, which then serve to
 * choose a matching picture.
 */
#include "views/tiles/TileEdges.h"

#include "model/map/TileContainer.h"

namespace {
constexpr int kCount = 8;
/// In the order of the bits.
constexpr IntVector2 kOffsets[kCount] = {{1, 0},  {1, -1}, {0, -1}, {-1, -1},
                                         {-1, 0}, {-1, 1}, {0, 1},  {1, 1}};
}  // namespace

Edges TileEdges::GetMatchingEdges(const Tile& tile, const TileContainer& container) {
  int edges = 0;
  for (int i = 0; i < kCount; ++i) {
    const Ref<Tile>& neighbour = container.GetTile(tile.X + kOffsets[i].x, tile.Y + kOffsets[i].y);
    if (neighbour && neighbour->Terrain == tile.Terrain) edges |= 1 << i;
  }
  return Edges(edges);
}

Edges TileEdges::SimplifyEdges(Edges edges) {
  int kept = int(edges);
  // The remainder makes the ring close: corner 7 asks for bit 8, which is bit 0.
  auto isSet = [&](int bit) { return (int(edges) >> (bit % kCount) & 1) != 0; };
  // Corners are the odd bits. Of 3 (North and NorthEast) only 1 is left, as East is not set.
  for (int corner = 1; corner < kCount; corner += 2) {
    if (!isSet(corner - 1) || !isSet(corner + 1)) kept &= ~(1 << corner);
  }
  return Edges(kept);
}
