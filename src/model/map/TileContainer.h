#pragma once

#include <array>
#include <optional>
#include <span>

#include "core/DictionaryWithDefault.h"
#include "model/map/Grid.h"
#include "model/map/MapTilePool.h"

namespace Server {
struct Coord;
}

/// The tiles of a map by their cells, with a pool of records that are used again. Where one changes
/// in a way that shows around it, its neighbours are marked to be drawn anew.
class TileContainer {
 public:
  using Tiles = DictionaryWithDefault<std::int32_t, Ref<Tile>>;

  TileContainer(int initialPoolSize, int poolGrowth);
  TileContainer(const TileContainer&) = delete;
  ~TileContainer();

  /// Takes over what the server tells of a cell. Gives none, and changes nothing, where that names
  /// a terrain or an owner that there isn't.
  Ref<Tile> AddTile(const Server::TileData& tile, const Server::MapDataRegion& region);
  Ref<Tile> AddPackedTile(std::uint32_t packed, const Server::MapDataRegion& region);
  /// Holds a place for a cell of which nothing is known yet; none where it has a tile already.
  Ref<Tile> AddTile(int x, int y);
  void SetTile(std::int32_t key, const Ref<Tile>& tile);

  const Ref<Tile>& GetTile(int x, int y) const;
  /// Cut towards zero.
  const Ref<Tile>& GetTile(Vector2 location) const;
  const Ref<Tile>& GetTile(const Server::Coord& location) const;

  void Remove(int x, int y);
  void Remove(std::int32_t key);
  void Remove(const Server::Coord& location);
  void Clear();

  int TileCount() const { return int(tiles_.size()); }
  const Tiles& TileDictionary() const { return tiles_; }

  /// The neighbours above, to the right, below and to the left, or all eight clockwise from above;
  /// null where there is no tile. The next question overwrites the answer.
  std::span<Tile* const> GetAdjacentTiles(int x, int y, bool includeDiagonal) const;

  /// After something has changed in how players stand to each other. Gives the region for whose
  /// tiles that made a difference, if there are any.
  std::optional<Grid::Region> RefreshPlayerOccupiedTiles();

  void SetTileForceRefresh(int x, int y);
  void SetTilesForceRefresh(const Grid::Region& region);

  /// For the owner: of the world map, where the player's part of it lies.
  Grid::Region MapBounds;

 private:
  template <class Fill>
  Ref<Tile> FillTile(IntVector2 cell, Fill fill);
  void ForceRefreshNeighbours(const Tile& tile);

  MapTilePool pool_;
  Tiles tiles_;
  mutable std::array<Tile*, 8> adjacent_{};
};
