#pragma once

#include "protocol/Definitions.h"
#include "protocol/Map.h"
#include "world/LocalWorld.h"

/// Who defends the places of the map: as many and as strong as the place's page says. The troops of
/// a horde and of a nest are its hit points, all others follow the level.
class Garrisons {
 public:
  explicit Garrisons(const LocalWorld& world);

  /// The owner is empty for wild places.
  Server::BattleSquad Of(const Server::TileData& place, const std::string& ownerId) const;
  /// They are the place's hit points.
  static bool AreItsHealth(Entities kind);

 private:
  std::int32_t LevelOf(const Server::TileData& place) const;

  const LocalWorld& world_;
  const std::vector<Server::TerrainDefinition> grounds_;
};
