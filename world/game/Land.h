#pragma once

#include <map>

#include "protocol/Definitions.h"
#include "protocol/Map.h"
#include "world/LocalWorld.h"
#include "world/game/GameSettings.h"

/// The land of the world map: its ground, and what stands on it and whose it is. Whoever changes a
/// tile tells it.
class Land {
 public:
  using Cell = std::pair<int, int>;
  /// Of a tile, without what stands there.
  static constexpr std::int32_t kReignCost = 1;
  /// In milliseconds: whoever has held land for so long gets less from it.
  static constexpr std::int64_t kFreshTime = 86'400'000;

  explicit Land(LocalWorld& world);

  /// Its place among the grounds that the definitions list.
  std::size_t GroundAt(int x, int y) const;
  /// Nobody owns it, nothing stands there, and something could.
  bool IsFree(int x, int y) const;
  /// Null for plain land, which is nobody's.
  const Server::TileData* Find(int x, int y) const;
  /// As it is now, with the hit points that it has recovered since it was damaged.
  Server::TileData Look(const Server::Coord& place) const;
  /// All hit points that it can have.
  std::int32_t WholeHP(const Server::TileData& tile) const;
  void Damage(const Server::Coord& place, std::int32_t hitPoints);
  /// Those that are more than plain land.
  const std::map<Cell, Server::TileData>& Tiles() const { return tiles_; }

  /// To change it.
  Server::TileData& At(const Server::Coord& place);
  /// Whose it is; empty for nobody.
  const std::string& OwnerOf(const Server::TileData& tile) const;
  /// Whole again.
  void Give(Server::TileData& tile, const std::string& playerId);
  /// It is plain land again.
  void Clear(const Server::Coord& place) { tiles_.erase({place.x, place.y}); }

  /// Whoever looks at the map sees how these are now.
  void Tell(const std::vector<Server::Coord>& places);
  /// Called when some have changed.
  std::function<void()> changed = [] {};

  /// A part of the map, still without tiles.
  Server::MapDataRegion Region() const { return region_; }

 private:
  void WearInTime(const Server::TileData& tile);
  /// The part of all hit points that comes back in an hour.
  double RecoveryOf(const Server::TileData& tile) const;

  const Server::UpdateGameDefinitions definitions_;
  const GameSettings& settings_;
  PacketServer& game_;
  std::vector<std::string> rows_;  // the lowest first
  Server::MapDataRegion region_;
  std::map<Cell, Server::TileData> tiles_;
};
