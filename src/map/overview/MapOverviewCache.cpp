/*
 * Keeps the owners of the land chunk by chunk, unpacked from the server's runs into one value for
 * a cell. MissingChunks names what has yet to be asked for, Add stores an answer under the hash of
 * the chunk's coordinates, and At reads it.
 */
#include "map/overview/MapOverviewCache.h"

#include <algorithm>

#include "protocol/Map.h"

using OwnershipKind = MapOverviewCache::OwnershipKind;

OwnershipKind MapOverviewCache::At(IntVector2 cell) const {
  const IntVector2 chunk = Grid::GridToChunk(cell.x, cell.y);
  const std::vector<OwnershipKind>* owners = chunks_.Find(chunk.GetHashCode());
  const Grid::Region cells = Grid::Region::FromChunk(chunk);
  const auto place = std::size_t((cell.y - cells.yMin) * cells.Width() + cell.x - cells.xMin);
  // An unknown chunk and a place past its end both read as free.
  return owners && place < owners->size() ? (*owners)[place] : OwnershipKind::Free;
}

std::vector<IntVector2> MapOverviewCache::MissingChunks(const Grid::Region& region) const {
  const IntVector2 first = Grid::GridToChunk(region.xMin, region.yMin);
  const IntVector2 last = Grid::GridToChunk(region.xMax, region.yMax);
  // Both ends belong to the region, and chunks beyond the map are never reported as missing.
  const Grid::Region chunks =
      Grid::Region(first.x, last.x, first.y, last.y).IntersectionWith(Grid::chunkMapBounds);
  std::vector<IntVector2> missing;
  for (int y = chunks.yMin; y <= chunks.yMax; ++y) {
    for (int x = chunks.xMin; x <= chunks.xMax; ++x) {
      const IntVector2 chunk{x, y};
      if (!chunks_.ContainsKey(chunk.GetHashCode())) missing.push_back(chunk);
    }
  }
  return missing;
}

/// Each number is a run of cells with one kind of owner, or of free ones.
void MapOverviewCache::Add(const Server::MapChunkOverview& chunk) {
  const std::int64_t size = Grid::ChunkSize() * Grid::ChunkSize();
  std::vector<OwnershipKind> owners(std::size_t(size), OwnershipKind::Free);
  std::int64_t next = 0;
  for (const std::int32_t word : chunk.data) {
    const bool hasOwner = (word & 1) != 0;
    // 35 is a run of 3 cells of kind 1, Enemy; 10 is a run of 5 free cells.
    const std::int64_t end = next + (hasOwner ? (word >> 4) + std::int64_t(1) : word >> 1);
    // A negative run drops the whole chunk, and what was stored before stays.
    if (end < next) return;  // nobody writes that
    // Runs past the chunk's end are cut off; cells that no run reaches stay free.
    const std::int64_t from = std::min(next, size), to = std::min(end, size);
    if (hasOwner) {
      std::fill(owners.begin() + from, owners.begin() + to, OwnershipKind((word >> 1) & 7));
    }
    next = end;
  }
  chunks_[IntVector2{chunk.x, chunk.y}.GetHashCode()] = std::move(owners);
}
