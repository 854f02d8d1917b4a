// The world map: its ground, what stands on it, and who marches over it.
#include <algorithm>
#include <stdexcept>

#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/Tasks.h"
#include "enums/Teleports.h"
#include "protocol/Bases.h"
#include "protocol/Definitions.h"
#include "protocol/Map.h"
#include "protocol/Player.h"
#include "protocol/Squads.h"
#include "world/LocalWorld.h"
#include "world/Pace.h"
#include "world/game/Bases.h"
#include "world/game/Conquest.h"
#include "world/game/GameSettings.h"
#include "world/game/HidingPlaces.h"
#include "world/game/Land.h"
#include "world/game/Players.h"
#include "world/game/SquadRoster.h"

namespace {

using Client = PacketServer::Client;

// How a plain tile is packed into one number: each part counts multiples of the next.
constexpr int kChunk = 16, kWindow = 3 * kChunk, kTerrains = 40;
// A place in the window takes 48 * 48 = 2304 values, the terrain 40 and the player 2304, so
// kTeleport is 212,336,640. Plain tiles leave the player's part at 0. The largest sum stays below
// 2^31, as the cast to std::int32_t needs.
constexpr std::uint32_t kTerrain = kWindow * kWindow, kPlayer = kTerrain * kTerrains,
                        kTeleport = kPlayer * kTerrain;

// One object answers the requests about the map. It reads the land, the bases and the squads that
// others change, and has just one changing value of its own: when the marches set out.
class Map {
 public:
  explicit Map(LocalWorld& world)
      : game_(world.game),
        conquest_(world.Shared<Conquest>()),
        land_(world.Shared<Land>()),
        bases_(world.Shared<Bases>()),
        players_(world.Shared<Players>()),
        roster_(world.Shared<SquadRoster>()),
        settings_(world.Shared<GameSettings>()),
        hidingPlaces_(world),
        quests_(world.Read<Server::UpdateGameDefinitions>("definitions").quests),
        arks_(world.Read<Server::RegionResponse>("arks").arks),
        marches_(world.Read<Server::SquadMovements>("marches")),
        marching_(world.Read<Server::BattleSquad>("marching_squad")) {}

  void SendRegion(Client& client, const Server::RegionRequest& request) const;
  void SendOwners(Client& client, const Server::MapOverviewRequest& request) const;
  void SendDetails(Client& client, const Server::RequestDetailedTileInfo& request) const;
  void SendList(Client& client, const Server::TileListRequest& request) const;
  void SendForQuest(Client& client, const Server::MapDataForQuestRequest& request) const;
  void SendOwnSquads(Client& client, const Server::RequestTileSquadDataForOwnedTiles&) const;
  void SendMarches(Client& client, const Server::RequestSquadMovements&) const;
  void SendSquad(Client& client, const Server::RequestEnemySquadDetails& request) const;

 private:
  int OwnerKindAt(int x, int y) const;
  std::int64_t LastTime(GlobalSettings seconds) const;
  void SendWindow(Client& client, const Server::RegionRequest& request, int x, int y) const;
  std::vector<Server::ArkMapMovement> ArksIn(const Server::MapDataRegion& region) const;
  Server::SquadMovements Marches() const;
  /// Of squads that are at such a place or on their way there.
  template <class Squads>
  void AddSquads(Squads& squads, const std::function<bool(const Server::Coord&)>& isMeant) const;
  Server::DetailedTileSquad Describe(const std::optional<std::string>& squadId,
                                     const std::optional<std::string>& playerId,
                                     const Server::Task& task) const;

  PacketServer& game_;
  Conquest& conquest_;
  const Land& land_;
  const Bases& bases_;
  Players& players_;
  const SquadRoster& roster_;
  const GameSettings& settings_;
  const HidingPlaces hidingPlaces_;
  // The journeys of the arks and the times from LastTime count from here.
  const std::int64_t begun_ = LocalWorld::Now();
  const std::vector<Server::QuestDefinition> quests_;
  // Their endTime is how long one way takes, before Pace::Of, and not a date.
  const std::vector<Server::ArkMapMovement> arks_;
  // The times in these count from when they set out; Marches turns them into dates.
  const Server::SquadMovements marches_;
  const Server::BattleSquad marching_;
  // It is 0 until the first SendMarches, and mutable because the handlers are const.
  mutable std::int64_t setOut_ = 0;
};

/// Larger ones than can be packed come in several answers.
void Map::SendRegion(Client& client, const Server::RegionRequest& request) const {
  // The corners are inclusive, so up to 1001 cells a side pass. An xMax below xMin passes too, but
  // then no window is sent.
  if (request.xMax - request.xMin > 1000 || request.yMax - request.yMin > 1000) {
    throw std::invalid_argument("too much of the map");
  }
  // From 0 to 99 the windows start at 0, 48 and 96, so a square of that size comes in nine
  // answers. The last ones are cut off at 99.
  for (int x = request.xMin; x <= request.xMax; x += kWindow) {
    for (int y = request.yMin; y <= request.yMax; y += kWindow) SendWindow(client, request, x, y);
  }
}

void Map::SendWindow(Client& client, const Server::RegionRequest& request, int left,
                     int bottom) const {
  Server::MapDataRegion region = land_.Region();
  region.xMin = left;
  region.yMin = bottom;
  region.xMax = std::min(request.xMax, left + kWindow - 1);
  region.yMax = std::min(request.yMax, bottom + kWindow - 1);
  const bool isForTeleport = request.validateTeleportType != Teleports();
  for (int y = region.yMin; y <= region.yMax; ++y) {
    for (int x = region.xMin; x <= region.xMax; ++x) {
      if (land_.Find(x, y)) {
        region.fullTiles.push_back(land_.Look({x, y}));
        continue;
      }
      // Column 5 and row 2 of the window on ground 3 make 5 + 2 * 48 + 3 * 2304 = 7013. Dividing
      // by 48 twice leaves the remainders 5 and 2, and then the 3. They count from the region's
      // xMin and yMin, so these have to go along.
      std::uint32_t packed = std::uint32_t(x - left) + std::uint32_t(y - bottom) * kWindow +
                             std::uint32_t(land_.GroundAt(x, y)) * kTerrain;
      if (isForTeleport && land_.IsFree(x, y)) packed += kTeleport;
      region.packedTiles.push_back(std::int32_t(packed));
    }
  }
  client.Push(Server::RegionResponse{
      .mapRegion = region, .arks = ArksIn(region), .lastUpdate = LocalWorld::Now()});
}

/// Those of others go to and fro.
std::vector<Server::ArkMapMovement> Map::ArksIn(const Server::MapDataRegion& region) const {
  const std::int64_t now = LocalWorld::Now();
  std::vector<Server::ArkMapMovement> found = bases_.Journeys();
  for (Server::ArkMapMovement ark : arks_) {
    // This counts the journeys that are over. With 10 minutes a way, 2 are over after 25 minutes,
    // and the ark goes in its first direction again from minute 20 to 30. After 15 minutes it is
    // 1, and the ark is on its way back.
    const std::int64_t way = Pace::Of(ark.endTime), ways = (now - begun_) / way;
    if (ways % 2 == 1) std::swap(ark.startLocation, ark.endLocation);
    ark.startTime = begun_ + ways * way;
    ark.endTime = ark.startTime + way;
    found.push_back(ark);
  }
  std::erase_if(found, [&](const Server::ArkMapMovement& ark) {
    const float part = float(now - ark.startTime) / float(ark.endTime - ark.startTime);
    const Server::FloatCoord from = *ark.startLocation, to = *ark.endLocation;
    const float x = from.x + (to.x - from.x) * part, y = from.y + (to.y - from.y) * part;
    // The far edges belong to the next window: an ark at 47.5 is in the one from 0 to 47, an ark
    // at 48 in the next. So none gets lost between two windows.
    return x < float(region.xMin) || x >= float(region.xMax + 1) || y < float(region.yMin) ||
           y >= float(region.yMax + 1);
  });
  return found;
}

/// How the overview tells who owns a place: 0 for nobody.
int Map::OwnerKindAt(int x, int y) const {
  // These numbers go into the overview as they are, so their order counts.
  enum { Free, Enemy, Self, Allied };
  const Server::TileData* tile = land_.Find(x, y);
  const std::string& owner = tile ? land_.OwnerOf(*tile) : "";
  if (owner.empty()) return Free;
  if (owner == players_.Me().playerId) return Self;
  const Server::Player* other = players_.Find(owner);
  const std::string alliance = players_.Me().allianceId;
  // Without the check for an empty alliance, another player without one would count as allied. An
  // owner whom players_ doesn't know is an enemy.
  return other && !alliance.empty() && other->allianceId == alliance ? Allied : Enemy;
}

void Map::SendOwners(Client& client, const Server::MapOverviewRequest& request) const {
  Server::MapOverviewResponse response;
  for (const Server::Chunk& chunk : request.chunkList) {
    Server::MapChunkOverview overview{.x = chunk.x, .y = chunk.y};
    for (int cell = 0; cell < kChunk * kChunk; ++cell) {
      // The cells go row by row from the lowest: cell 18 is column 2 of row 1.
      const int kind =
          OwnerKindAt(chunk.x * kChunk + cell % kChunk, chunk.y * kChunk + cell / kChunk);
      // The lowest bit tells whether somebody owns it: a free cell is 2, an enemy's 3, the
      // player's own 5, an ally's 7.
      overview.data.push_back(kind == 0 ? 1 << 1 : 1 | kind << 1);  // runs of one cell each
    }
    response.chunkData.push_back(std::move(overview));
  }
  client.Push(response);
}

/// Of what comes again after so many seconds.
std::int64_t Map::LastTime(GlobalSettings seconds) const {
  // At least a second, since the next line divides by it. With a period of 60 seconds, 150 seconds
  // after the start give the time 120 seconds after it.
  const std::int64_t period = 1000 * std::max<std::int64_t>(1, std::int64_t(settings_[seconds]));
  return begun_ + (LocalWorld::Now() - begun_) / period * period;
}

void Map::SendDetails(Client& client, const Server::RequestDetailedTileInfo& request) const {
  const Server::TileData tile = land_.Look(*request.location);
  Server::DetailedTileData details{
      .position = request.location, .fieldHP = tile.fieldHP, .reignCost = Land::kReignCost};
  // Land with a date of 0 was not captured, so it has no end to tell.
  if (tile.captureDate != 0) details.degradationTimeEnd = tile.captureDate + Land::kFreshTime;
  AddSquads(details, [&](const Server::Coord& place) { return place == *request.location; });
  if (!tile.bases.empty() && tile.bases.front().baseType == Entities::FrontierBase) {
    details.virtualObjectivePotentialSpawnCount = hidingPlaces_.CountAround(*request.location);
    details.lastRuinSpawnRefreshTime = LastTime(GlobalSettings::RuinSpawnFrequency);
    details.lastRaidBossSpawnRefreshTime = LastTime(GlobalSettings::RaidBossSpawnFrequency);
  }
  client.Push(Server::UpdateDetailedTileInfo{.tile = details});
}

Server::DetailedTileSquad Map::Describe(const std::optional<std::string>& squadId,
                                        const std::optional<std::string>& playerId,
                                        const Server::Task& task) const {
  // Where no player is found, the name and the alliance stay empty.
  const Server::Player* owner = players_.Find(playerId.value_or(""));
  return {.squadId = squadId,
          .arrivalTime = task.endTime,
          .playerId = playerId,
          .playerName = owner ? owner->name : "",
          .fromTile = Server::Coord{int(task.startLocation->x), int(task.startLocation->y)},
          .toTile = task.endLocation,
          .allianceId = owner ? owner->allianceId : ""};
}

// Fills the three lists that both kinds of message have. The marches from the data count as
// attacks. The squads of the roster go by their task, and those with other tasks than Attack and
// Reinforce are left out.
template <class Squads>
void Map::AddSquads(Squads& squads,
                    const std::function<bool(const Server::Coord&)>& isMeant) const {
  for (const Server::SquadMovement& march : Marches().movements) {
    if (!isMeant(*march.task->endLocation)) continue;
    squads.incomingAttacks.push_back(Describe(march.id, march.playerId, *march.task));
  }
  for (const Server::Squad& squad : roster_.all) {
    if (!squad.task || !isMeant(*squad.task->endLocation)) continue;
    const Server::Task& task = *squad.task;
    const Server::DetailedTileSquad own = Describe(squad.squadId, squad.playerId, task);
    if (task.type == Tasks::Attack) squads.incomingAttacks.push_back(own);
    if (task.type != Tasks::Reinforce) continue;
    // Its end time alone tells whether a squad has arrived.
    const bool isThere = task.endTime <= LocalWorld::Now();
    (isThere ? squads.reinforcements : squads.incomingReinforcements).push_back(own);
  }
}

void Map::SendOwnSquads(Client& client, const Server::RequestTileSquadDataForOwnedTiles&) const {
  const auto isOwn = [&](const Server::Coord& place) {
    // Land that isn't stored has no owner, so Find is enough here.
    const Server::TileData* tile = land_.Find(place.x, place.y);
    return tile && land_.OwnerOf(*tile) == players_.Me().playerId;
  };
  Server::TileSquadDataForOwnedTiles squads;
  AddSquads(squads, isOwn);
  client.Push(Server::UpdateTileSquadDataForOwnedTiles{.tileSquadData = squads});
}

/// Objectives are what stands on nobody's land.
void Map::SendList(Client& client, const Server::TileListRequest& request) const {
  Server::MapDataRegion region = land_.Region();
  for (const auto& [cell, tile] : land_.Tiles()) {
    const bool isObjective = tile.playerIdIndex == 0 && !tile.bases.empty();
    // Index 1 is the first in the table of owners, so this takes that one for the player.
    if ((request.ownedTiles && tile.playerIdIndex == 1) || (request.objectives && isObjective)) {
      region.fullTiles.push_back(land_.Look(*tile.position));
    }
  }
  // These come on top, plain land among them; a tile that is listed above already comes twice.
  for (const Server::Coord& place : request.coordinates) {
    region.fullTiles.push_back(land_.Look(place));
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
  for (const auto& [cell, tile] : land_.Tiles()) {
    // A tile is listed once, however many of its bases match.
    if (std::ranges::any_of(tile.bases, isMeant)) found.locations.push_back(*tile.position);
  }
  const Server::Coord city = *players_.Me().cityLocation;
  std::ranges::sort(found.locations, {}, [&](const Server::Coord& place) {
    // The larger of the two distances, as if a diagonal step were no longer than a straight one: 3
    // across and 5 up are 5. Places that are equally far come in no certain order.
    return std::max(std::abs(place.x - city.x), std::abs(place.y - city.y));
  });
  client.Push(found);
}

/// They set out when the player first asks for them, and are gone once they are there.
Server::SquadMovements Map::Marches() const {
  // Until SendMarches has set setOut_, the marches seem to leave at the moment of each call.
  const std::int64_t now = LocalWorld::Now(), setOut = setOut_ == 0 ? now : setOut_;
  // A copy, since the loop turns spans into dates and the next call needs the spans again.
  Server::SquadMovements marches = marches_;
  for (Server::SquadMovement& march : marches.movements) {
    for (std::int64_t* time : {&march.task->startTime, &march.task->endTime}) {
      *time = setOut + Pace::Of(*time);
    }
  }
  std::erase_if(marches.movements, [now](const auto& march) { return march.task->endTime <= now; });
  return marches;
}

/// Those who attack the player fight once they are there.
void Map::SendMarches(Client& client, const Server::RequestSquadMovements&) const {
  const Server::SquadMovements marches = Marches();
  client.Push(marches);
  // Only the first request starts the marches; without this, each further one would start the same
  // battles again.
  if (setOut_ != 0) return;
  setOut_ = LocalWorld::Now();
  for (const Server::SquadMovement& march : marches.movements) {
    if (march.defenderId != players_.Me().playerId) continue;
    // Marches has dropped those whose time is over, so there is still something to wait for. The
    // march is copied, as the list is gone by then.
    game_.After(std::chrono::milliseconds(march.task->endTime - LocalWorld::Now()),
                [this, march] { conquest_.Defend(march); });
  }
}

void Map::SendSquad(Client& client, const Server::RequestEnemySquadDetails& request) const {
  const std::vector<Server::SquadMovement> marches = Marches().movements;
  const auto march = std::ranges::find(marches, request.squadId, &Server::SquadMovement::id);
  // Those that have arrived are no longer in the list, so asking for them fails as well.
  if (march == marches.end()) throw std::runtime_error("is not on its way");
  // Whichever march is asked about, the squad is the same.
  client.Push(Server::EnemySquadDetails{.movement = *march, .squad = marching_});
}

const LocalWorld::Answers answers([](LocalWorld& world) {
  // The handlers share this one object, so the time that SendMarches sets also counts for the
  // others that call Marches. Each holds a pointer to it, which keeps it alive for the battles
  // that wait with just "this".
  const auto map = std::make_shared<const Map>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, map); };
  world.game.On<Server::RegionRequest>(answer(&Map::SendRegion));
  world.game.On<Server::MapOverviewRequest>(answer(&Map::SendOwners));
  world.game.On<Server::RequestDetailedTileInfo>(answer(&Map::SendDetails));
  world.game.On<Server::TileListRequest>(answer(&Map::SendList));
  world.game.On<Server::MapDataForQuestRequest>(answer(&Map::SendForQuest));
  world.game.On<Server::RequestTileSquadDataForOwnedTiles>(answer(&Map::SendOwnSquads));
  world.game.On<Server::RequestSquadMovements>(answer(&Map::SendMarches));
  world.game.On<Server::RequestEnemySquadDetails>(answer(&Map::SendSquad));
});

}  // namespace
