/*
 * Keeps a map's tiles in a dictionary under the hash of their cell and takes the records from a
 * pool, to which a removed tile goes back after a reset. What the server tells goes through one
 * common step, which stores a new record only if the data was accepted and marks the neighbours
 * when something they depend on has changed. Questions for neighbours share one buffer, so an
 * answer has to be used before the next one is asked.
 */
#include "model/map/TileContainer.h"

#include "protocol/Map.h"

namespace {

constexpr IntVector2 kAdjacent[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
constexpr IntVector2 kAdjacentWithDiagonal[] = {{0, 1},  {1, 1},   {1, 0},  {1, -1},
                                                {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}};

std::int32_t KeyOf(int x, int y) { return IntVector2{x, y}.GetHashCode(); }

/// What the views around a tile depend on: the ground runs on into it, and borders stand between
/// tiles that differ.
auto SeenAround(const Tile& tile) {
  return std::tuple(tile.IsFake, tile.Terrain, tile.OccupiedBy, tile.CanTeleportTo, tile.Busy);
}

}  // namespace

TileContainer::TileContainer(int initialPoolSize, int poolGrowth)
    : pool_(initialPoolSize, poolGrowth) {}

TileContainer::~TileContainer() = default;

template <class Fill>
Ref<Tile> TileContainer::FillTile(IntVector2 cell, Fill fill) {
  const std::int32_t key = cell.GetHashCode();
  Ref<Tile> tile = tiles_[key];
  const bool isNew = !tile;
  if (isNew) {
    tile = pool_.AllocateItem();
    tile->ParentContainer = this;
  }
  // Taken before the fill, which overwrites the record in place.
  const auto before = SeenAround(*tile);
  if (!fill(*tile)) {
    // A refused new record was never stored, so it goes straight back to the pool.
    if (isNew) pool_.ReleaseItem(tile);
    return {};
  }
  tile->Valid = true;
  if (isNew) tiles_.Set(key, tile);
  // Where Busy turns from false to true, for instance, the up to eight tiles around are marked,
  // but not this one.
  if (SeenAround(*tile) != before) ForceRefreshNeighbours(*tile);
  return tile;
}

Ref<Tile> TileContainer::AddTile(const Server::TileData& data,
                                 const Server::MapDataRegion& region) {
  if (!data.position) return {};
  return FillTile({data.position->x, data.position->y},
                  [&](Tile& tile) { return tile.Refresh(data, region); });
}

Ref<Tile> TileContainer::AddPackedTile(std::uint32_t packed, const Server::MapDataRegion& region) {
  return FillTile(Tile::unpackTilePos(packed, region),
                  [&](Tile& tile) { return tile.RefreshPacked(packed, region); });
}

Ref<Tile> TileContainer::AddTile(int x, int y) {
  const std::int32_t key = KeyOf(x, y);
  if (tiles_.ContainsKey(key)) return {};
  Ref<Tile> tile = pool_.AllocateItem();
  tile->NewItem(x, y, this);
  tiles_.Set(key, tile);
  return tile;
}

void TileContainer::SetTile(std::int32_t key, const Ref<Tile>& tile) {
  tiles_.Set(key, tile);
  tile->ParentContainer = this;
}

const Ref<Tile>& TileContainer::GetTile(int x, int y) const { return tiles_[KeyOf(x, y)]; }
const Ref<Tile>& TileContainer::GetTile(Vector2 location) const {
  return GetTile(ToInt(location.x), ToInt(location.y));
}
const Ref<Tile>& TileContainer::GetTile(const Server::Coord& location) const {
  return GetTile(location.x, location.y);
}

void TileContainer::Remove(int x, int y) { Remove(KeyOf(x, y)); }
void TileContainer::Remove(const Server::Coord& location) { Remove(location.x, location.y); }
void TileContainer::Remove(std::int32_t key) {
  // A copy, not a reference: it has to outlast the entry that is removed below.
  Ref<Tile> tile = tiles_[key];
  if (!tile) return;
  tiles_.Remove(key);
  tile->ResetToDefaults();
  pool_.ReleaseItem(std::move(tile));
}

void TileContainer::Clear() {
  for (const auto& [key, tile] : tiles_) {
    tile->ResetToDefaults();
    pool_.ReleaseItem(tile);
  }
  tiles_.Clear();
}

std::span<Tile* const> TileContainer::GetAdjacentTiles(int x, int y, bool includeDiagonal) const {
  std::span<const IntVector2> offsets = kAdjacent;
  if (includeDiagonal) offsets = kAdjacentWithDiagonal;
  // Without diagonals only the first four slots are written, and the span ends there, so that
  // pointers of an earlier answer behind them don't show.
  for (std::size_t i = 0; i < offsets.size(); ++i) {
    adjacent_[i] = GetTile(x + offsets[i].x, y + offsets[i].y).get();
  }
  return {adjacent_.data(), offsets.size()};
}

std::optional<Grid::Region> TileContainer::RefreshPlayerOccupiedTiles() {
  std::optional<Grid::Region> changed;
  for (const auto& [key, tile] : tiles_) {
    if (tile->PlayerId.empty()) continue;
    const TileStates before = tile->OccupiedBy;
    tile->RefreshOccupationState();
    if (tile->OccupiedBy == before) continue;
    ForceRefreshNeighbours(*tile);
    // Starts as the single cell of the first change and grows from there: changes at (3, 5) and
    // (7, 2) give x from 3 to 7 and y from 2 to 5, with unchanged tiles in between.
    if (!changed) changed.emplace(tile->X, tile->Y);
    changed->ExpandToInclude(tile->X, tile->Y);
  }
  return changed;
}

void TileContainer::ForceRefreshNeighbours(const Tile& tile) {
  for (Tile* neighbour : GetAdjacentTiles(tile.X, tile.Y, true)) {
    if (neighbour) neighbour->ForceRefresh = true;
  }
}

void TileContainer::SetTileForceRefresh(int x, int y) {
  if (const Ref<Tile>& tile = GetTile(x, y)) tile->ForceRefresh = true;
}

void TileContainer::SetTilesForceRefresh(const Grid::Region& region) {
  // Both ends belong to the region, and cells without a tile are passed over.
  for (int x = region.xMin; x <= region.xMax; ++x) {
    for (int y = region.yMin; y <= region.yMax; ++y) SetTileForceRefresh(x, y);
  }
}
