// The world map: its ground, what stands on it, and who marches over it.
#include <algorithm>
#include <chrono>
#include <fstream>
#include <map>
#include <stdexcept>

#include "enums/Tasks.h"
#include "enums/Teleports.h"
#include "protocol/Definitions.h"
#include "protocol/Map.h"
#include "protocol/Player.h"
#include "protocol/Squads.h"
#include "protocol/Teleports.h"
#include "world/LocalWorld.h"
#include "world/Pace.h"

namespace {

using Client = PacketServer::Client;
using Cell = std::pair<int, int>;

// How a plain tile is packed into one number: each part counts multiples of the next.
constexpr int kWindow = 48, kTerrains = 40;
constexpr std::uint32_t kTerrain = kWindow * kWindow, kPlayer = kTerrain * kTerrains,
                        kTeleport = kPlayer * kTerrain;

/// The letters of map.txt, in the order in which the definitions list their terrains.
constexpr std::string_view kGrounds = ".,fh~mes";
constexpr std::size_t kWater = 4;

std::int64_t Now() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

class Map {
 public:
  explicit Map(const LocalWorld& world);

  void SendRegion(Client& client, const Server::RegionRequest& request) const;
  void SendDetails(Client& client, const Server::RequestDetailedTileInfo& request) const;
  void SendList(Client& client, const Server::TileListRequest& request) const;
  void SendForQuest(Client& client, const Server::MapDataForQuestRequest& request) const;
  void SendMarches(Client& client, const Server::RequestSquadMovements&) const;
  void SendSquad(Client& client, const Server::RequestEnemySquadDetails& request) const;
  void ValidateTeleport(Client& client, const Server::ValidateTeleportRequest& request) const;
  void MayTeleport(Client& client, const Server::PreValidateTeleportRequest& request) const;

 private:
  std::size_t GroundAt(int x, int y) const;
  Server::TileData PlainTile(const Server::Coord& place) const;
  bool IsFree(int x, int y) const { return GroundAt(x, y) != kWater && !tiles_.contains({x, y}); }
  void SendWindow(Client& client, const Server::RegionRequest& request, int x, int y) const;
  Server::SquadMovements Marches() const;

  const std::vector<Server::EnumIndexRemap> grounds_;
  std::vector<std::string> rows_;  // the lowest first
  Server::MapDataRegion known_;    // without tiles
  std::map<Cell, Server::TileData> tiles_;
  const std::vector<Server::QuestDefinition> quests_;
  const Server::Coord city_;
  const Server::SquadMovements marches_;
  const Server::BattleSquad marching_;
};

Map::Map(const LocalWorld& world)
    : grounds_(world.Read<Server::UpdateGameDefinitions>("definitions").terrainIndexRemap),
      known_(world.Read<Server::MapDataRegion>("tiles")),
      quests_(world.Read<Server::UpdateGameDefinitions>("definitions").quests),
      city_(*world.Read<Server::Player>("player").cityLocation),
      marches_(world.Read<Server::SquadMovements>("marches")),
      marching_(world.Read<Server::BattleSquad>("marching_squad")) {
  std::ifstream file(world.settings.content / "world/map.txt");
  for (std::string row; std::getline(file, row);) {
    const bool isGround = !row.empty() && row.find_first_not_of(kGrounds) == row.npos;
    if (isGround) rows_.insert(rows_.begin(), row);
  }
  for (Server::TileData& tile : known_.fullTiles) {
    const Cell cell{tile.position->x, tile.position->y};
    tile.terrainType = grounds_.at(GroundAt(cell.first, cell.second)).enumValue;
    tiles_[cell] = tile;
  }
  known_.fullTiles.clear();
}

std::size_t Map::GroundAt(int x, int y) const {
  if (y < 0 || std::size_t(y) >= rows_.size()) return kWater;
  const std::string& row = rows_[std::size_t(y)];
  return x < 0 || std::size_t(x) >= row.size() ? kWater : kGrounds.find(row[std::size_t(x)]);
}

/// Larger ones than can be packed come in several answers.
void Map::SendRegion(Client& client, const Server::RegionRequest& request) const {
  if (request.xMax - request.xMin > 1000 || request.yMax - request.yMin > 1000) {
    throw std::invalid_argument("too much of the map");
  }
  for (int x = request.xMin; x <= request.xMax; x += kWindow) {
    for (int y = request.yMin; y <= request.yMax; y += kWindow) SendWindow(client, request, x, y);
  }
}

void Map::SendWindow(Client& client, const Server::RegionRequest& request, int left,
                     int bottom) const {
  Server::MapDataRegion region = known_;
  region.xMin = left;
  region.yMin = bottom;
  region.xMax = std::min(request.xMax, left + kWindow - 1);
  region.yMax = std::min(request.yMax, bottom + kWindow - 1);
  const bool isForTeleport = request.validateTeleportType != Teleports();
  for (int y = region.yMin; y <= region.yMax; ++y) {
    for (int x = region.xMin; x <= region.xMax; ++x) {
      if (auto tile = tiles_.find({x, y}); tile != tiles_.end()) {
        region.fullTiles.push_back(tile->second);
        continue;
      }
      std::uint32_t packed = std::uint32_t(x - left) + std::uint32_t(y - bottom) * kWindow +
                             std::uint32_t(GroundAt(x, y)) * kTerrain;
      if (isForTeleport && IsFree(x, y)) packed += kTeleport;
      region.packedTiles.push_back(std::int32_t(packed));
    }
  }
  client.Push(Server::RegionResponse{.mapRegion = region, .lastUpdate = Now()});
}

void Map::SendDetails(Client& client, const Server::RequestDetailedTileInfo& request) const {
  auto tile = tiles_.find({request.location->x, request.location->y});
  Server::DetailedTileData details{.position = request.location, .fieldHP = 1000, .reignCost = 1};
  if (tile != tiles_.end()) details.fieldHP = tile->second.fieldHP;
  client.Push(Server::UpdateDetailedTileInfo{.tile = details});
}

/// Objectives are what stands on nobody's land.
void Map::SendList(Client& client, const Server::TileListRequest& request) const {
  Server::MapDataRegion region = known_;
  for (const auto& [cell, tile] : tiles_) {
    const bool isObjective = tile.playerIdIndex == 0 && !tile.bases.empty();
    if ((request.ownedTiles && tile.playerIdIndex == 1) || (request.objectives && isObjective)) {
      region.fullTiles.push_back(tile);
    }
  }
  for (const Server::Coord& place : request.coordinates) {
    const auto tile = tiles_.find({place.x, place.y});
    region.fullTiles.push_back(tile != tiles_.end() ? tile->second : PlainTile(place));
  }
  client.Push(Server::TileListResponse{
      .mapRegion = region, .ownedTiles = request.ownedTiles, .objectives = request.objectives});
}

/// Where the base stands that a quest is about, the nearest to the city first.
void Map::SendForQuest(Client& client, const Server::MapDataForQuestRequest& request) const {
  const auto quest = std::ranges::find(quests_, request.questId, &Server::QuestDefinition::questId);
  if (quest == quests_.end()) throw std::invalid_argument("there is no such quest");
  const auto isMeant = [&](const Server::BaseTileData& base) {
    return base.baseType == quest->condition->entityType &&
           base.baseLevel == quest->condition->level;
  };
  Server::MapDataForQuestResponse found;
  for (const auto& [cell, tile] : tiles_) {
    if (std::ranges::any_of(tile.bases, isMeant)) found.locations.push_back(*tile.position);
  }
  std::ranges::sort(found.locations, {}, [&](const Server::Coord& place) {
    return std::max(std::abs(place.x - city_.x), std::abs(place.y - city_.y));
  });
  client.Push(found);
}

Server::TileData Map::PlainTile(const Server::Coord& place) const {
  return {.position = place, .terrainType = grounds_.at(GroundAt(place.x, place.y)).enumValue};
}

/// They have been on their way for a while whenever somebody asks.
Server::SquadMovements Map::Marches() const {
  Server::SquadMovements marches = marches_;
  for (Server::SquadMovement& march : marches.movements) {
    const std::int64_t left = std::max(Pace::kShortestMarch, Pace::Of(march.task->endTime));
    march.task->startTime += Now();
    march.task->endTime = Now() + left;
  }
  return marches;
}

void Map::SendMarches(Client& client, const Server::RequestSquadMovements&) const {
  client.Push(Marches());
}

void Map::SendSquad(Client& client, const Server::RequestEnemySquadDetails& request) const {
  const std::vector<Server::SquadMovement> marches = Marches().movements;
  const auto march = std::ranges::find(marches, request.squadId, &Server::SquadMovement::id);
  if (march == marches.end()) throw std::runtime_error("is not on its way");
  client.Push(Server::EnemySquadDetails{.movement = *march, .squad = marching_});
}

void Map::MayTeleport(Client& client, const Server::PreValidateTeleportRequest& request) const {
  client.Push(Server::ValidateTeleportResponse{
      .teleportType = request.teleportType, .isValid = true, .isPreValidation = true});
}

void Map::ValidateTeleport(Client& client, const Server::ValidateTeleportRequest& request) const {
  const Server::Coord& to = *request.toLocation;
  const bool isFree = IsFree(to.x, to.y);
  const Server::OptionallyLocalisedString rule{.content = "The land is free"};
  client.Push(Server::ValidateTeleportResponse{
      .toLocation = to,
      .teleportType = request.teleportType,
      .isValid = isFree,
      .validationList = {{.reason = rule, .isSatisfied = isFree}}});
}

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto map = std::make_shared<const Map>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, map); };
  world.game.On<Server::RegionRequest>(answer(&Map::SendRegion));
  world.game.On<Server::RequestDetailedTileInfo>(answer(&Map::SendDetails));
  world.game.On<Server::TileListRequest>(answer(&Map::SendList));
  world.game.On<Server::MapDataForQuestRequest>(answer(&Map::SendForQuest));
  world.game.On<Server::RequestSquadMovements>(answer(&Map::SendMarches));
  world.game.On<Server::RequestEnemySquadDetails>(answer(&Map::SendSquad));
  world.game.On<Server::PreValidateTeleportRequest>(answer(&Map::MayTeleport));
  world.game.On<Server::ValidateTeleportRequest>(answer(&Map::ValidateTeleport));
});

}  // namespace
