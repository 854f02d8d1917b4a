/*
 * Puts together the squad that defends a place: its monsters come from a file chosen by owner or
 * kind of base, while their troops and level follow from the place itself. The troops are reckoned
 * as one sum and then spread over the cards.
 */
#include "world/game/Garrisons.h"

#include <algorithm>

#include "enums/Entities.h"
#include "enums/Stats.h"

namespace {

constexpr int kTroopsOfLevel = 100;

/// The file in garrisons/ that names their kinds. Players have one each.
std::string FileOf(const Server::TileData& place, const std::string& ownerId) {
  if (!ownerId.empty()) return ownerId;
  // Only the first base on the tile decides.
  switch (place.bases.empty() ? Entities::None : place.bases.front().baseType) {
    case Entities::Horde:
      return "horde";
    case Entities::RaidBoss:
      return "nest";
    default:
      return "wild";
  }
}

}  // namespace

Garrisons::Garrisons(const LocalWorld& world)
    : world_(world), grounds_(world.Read<Server::UpdateGameDefinitions>("definitions").terrain) {}

bool Garrisons::AreItsHealth(Entities kind) {
  return kind == Entities::Horde || kind == Entities::RaidBoss;
}

std::int32_t Garrisons::LevelOf(const Server::TileData& place) const {
  if (!place.bases.empty()) return place.bases.front().baseLevel;
  const auto ground =
      std::ranges::find(grounds_, place.terrainType, &Server::TerrainDefinition::type);
  // Ground that the definitions don't know counts as level 1.
  return ground == grounds_.end() ? 1 : ground->level;
}

Server::BattleSquad Garrisons::Of(const Server::TileData& place, const std::string& ownerId) const {
  auto garrison = world_.Read<Server::BattleSquad>("garrisons/" + FileOf(place, ownerId));
  garrison.playerId = ownerId;
  const std::int32_t level = LevelOf(place);
  const bool areItsHealth = !place.bases.empty() && AreItsHealth(place.bases.front().baseType);
  // A place of level 3 has 300 troops, unless they are its hit points.
  int troops = areItsHealth ? place.bases.front().baseHitPoints : kTroopsOfLevel * level;
  int places = int(garrison.cards.size());
  for (Server::BattleSquadSlot& monster : garrison.cards) {
    // Dividing by the places still open spreads the remainder, so that no troops are lost: 100 on
    // three places make 33, 33 and 34.
    const int own = troops / places--;
    troops -= own;
    // Replaces whatever stats the file gives the monster.
    monster.stats = {{Stats::TroopCount, float(own)}, {Stats::Level, float(level)}};
  }
  return garrison;
}
