/*
 * Estimates how many ruins and raid bosses may still turn up around a base. CountAround takes each
 * kind in turn, has TilesAround count the free tiles within its radius, multiplies them by a rate
 * from the settings and subtracts those already known. The land, players and settings are shared
 * and read at each call, while the passable terrains are gathered once at the start.
 */
#include "world/game/HidingPlaces.h"

#include <algorithm>
#include <cmath>

#include "enums/Entities.h"
#include "enums/GlobalSettings.h"

namespace {

/// By which settings something turns up.
struct Finding {
  Entities kind;
  GlobalSettings radius, level, perTile, perTileAndLevel;
};

using enum GlobalSettings;
constexpr Finding kFindings[] = {
    {Entities::Ruin, FrontierBaseRuinSearchRadius, RuinScoutLevel,
     FrontierBaseRuinTileMultiplierBase, FrontierBaseRuinTileMultiplierStep},
    {Entities::RaidBoss, FrontierBaseRaidBossSearchRadius, RaidBossScoutLevel,
     FrontierBaseRaidBossTileMultiplierBase, FrontierBaseRaidBossTileMultiplierStep}};

}  // namespace

HidingPlaces::HidingPlaces(LocalWorld& world)
    : land_(world.Shared<Land>()),
      players_(world.Shared<Players>()),
      settings_(world.Shared<GameSettings>()) {
  for (const auto& ground : world.Read<Server::UpdateGameDefinitions>("definitions").terrain) {
    if (ground.traversable) passable_.insert(ground.type);
  }
}

int HidingPlaces::CountAround(const Server::Coord& base) const {
  int count = 0;
  for (const Finding& one : kFindings) {
    const int tiles = TilesAround(base, int(settings_[one.radius]));
    // Without this, the 1 added below would promise a find where no tile is free.
    if (tiles == 0) continue;
    const double perTile =
        settings_[one.perTile] + settings_[one.level] * settings_[one.perTileAndLevel];
    const auto known = std::ranges::count_if(land_.Tiles(), [&](const auto& entry) {
      const auto& bases = entry.second.bases;
      return !bases.empty() && bases.front().baseType == one.kind;
    });
    // At 0.02 per tile, 120 tiles give 2.4, so 2 and 1 more make 3. With 1 known, 2 remain. More
    // known than expected counts as 0.
    count += std::max(0, int(std::floor(float(perTile) * float(tiles))) + 1 - int(known));
  }
  return count;
}

int HidingPlaces::TilesAround(const Server::Coord& base, int radius) const {
  const Server::Region& bounds = *players_.Me().mapBounds;
  int count = 0;
  // The square around the base is cut off at the edges of the map.
  for (int x = std::max(base.x - radius, bounds.xMin); x <= std::min(base.x + radius, bounds.xMax);
       ++x) {
    for (int y = std::max(base.y - radius, bounds.yMin);
         y <= std::min(base.y + radius, bounds.yMax); ++y) {
      count += IsOpen(land_.Look({x, y})) && !HasBaseAround({x, y});
    }
  }
  return count;
}

bool HidingPlaces::IsOpen(const Server::TileData& tile) const {
  const std::string &owner = land_.OwnerOf(tile), alliance = players_.Me().allianceId;
  // Two players without an alliance have equal, empty ids, which must not make them allies.
  const bool isAllied =
      !owner.empty() && !alliance.empty() && players_.At(owner).allianceId == alliance;
  return passable_.contains(tile.terrainType) && !tile.isLargeBuilding &&
         tile.protectionPrivacyId.empty() && (owner.empty() || isAllied);
}

bool HidingPlaces::HasBaseAround(const Server::Coord& place) const {
  for (int x = place.x - 1; x <= place.x + 1; ++x) {
    for (int y = place.y - 1; y <= place.y + 1; ++y) {
      const Server::TileData* tile = land_.Find(x, y);
      if (tile && !tile->bases.empty()) return true;
    }
  }
  return false;
}
