/*
 * Turns a kept record into tiles to show, limits the area shown and looks up the players whom the
 * record names.
 */
#include "map/land/RegionPreview.h"

#include "model/player/PlayerState.h"
#include "protocol/Map.h"

RegionPreview::RegionPreview(const Server::MapDataRegion& region) : Area(region) {
  Area.Shrink(1);
  constexpr int kMost = 256;  // cells to each side: whatever the record says, it is soon shown
  Area = Area.IntersectionWith({Area.xMin, Area.xMin + kMost, Area.yMin, Area.yMin + kMost});
  for (const std::string& player : region.playerIdTable) PlayerState::GetPlayer(player, true);
  // Tiles beyond Area are added as well, so its outermost cells have neighbours.
  for (const std::int32_t tile : region.packedTiles) {
    Tiles.AddPackedTile(std::uint32_t(tile), region);
  }
  for (const Server::TileData& tile : region.fullTiles) Tiles.AddTile(tile, region);
}
