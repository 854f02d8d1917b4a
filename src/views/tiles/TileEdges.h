#pragma once

#include <cstdint>

class Tile;
class TileContainer;

/// A set of the neighbours of a cell, one bit for each, in the order in which they lie around it.
/// On the screen, where the map stands on its corner, north is the upper right.
enum class Edges : std::int32_t {
  None = 0,
  North = 1,
  NorthEast = 2,
  East = 4,
  SouthEast = 8,
  South = 16,
  SouthWest = 32,
  West = 64,
  NorthWest = 128
};

namespace TileEdges {

/// Those neighbours that have the tile's terrain. Of what is not loaded nobody knows, so it counts
/// as another one.
Edges GetMatchingEdges(const Tile& tile, const TileContainer& container);
/// Without the corners that lie beside another terrain: nobody sees those.
Edges SimplifyEdges(Edges edges);

}  // namespace TileEdges
