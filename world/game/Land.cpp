/*
 * Keeps the ground as rows of letters from map.txt and, in a separate map, just those cells that
 * the data or a change has filled. Look works out a cell as it is at this moment, with the hit
 * points recovered since the last damage, so nothing has to tick. At stores a cell when it is new
 * and hands it out for changes, which clients learn of once Tell is called. Land that is given to
 * somebody also gets a timer that wears it after a day.
 */
#include "world/game/Land.h"

#include <algorithm>
#include <cmath>
#include <fstream>

#include "enums/Entities.h"
#include "enums/GlobalSettings.h"

namespace {

/// The letters of map.txt, in the order in which the definitions list their terrains.
constexpr std::string_view kGrounds = ".,fh~mes";
// Positions in kGrounds, counted from 0: '~' is at 4 and 'm' at 5. Whoever changes the order there
// has to change these too.
constexpr std::size_t kWater = 4, kMountains = 5;

}  // namespace

Land::Land(LocalWorld& world)
    : definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
      settings_(world.Shared<GameSettings>()),
      game_(world.game),
      region_(world.Read<Server::MapDataRegion>("tiles")) {
  std::ifstream file(world.settings.content / "world/map.txt");
  for (std::string row; std::getline(file, row);) {
    // Lines with any other letter are skipped, so GroundAt can rely on finding its letter. Each
    // row goes in front of the earlier ones, which makes the last line of the file y = 0.
    const bool isGround = !row.empty() && row.find_first_not_of(kGrounds) == row.npos;
    if (isGround) rows_.insert(rows_.begin(), row);
  }
  // Taking the tiles out leaves region_ as an empty frame with the table of owners, which Region
  // and Tell copy.
  for (const Server::TileData& tile : std::exchange(region_.fullTiles, {})) {
    Server::TileData& place = At(*tile.position);
    const auto ground = place.terrainType;
    place = tile;
    place.terrainType = ground;
    if (place.playerIdIndex == 0) continue;
    // The size already counts this tile: the third was captured 3 hours ago and is due to wear in
    // 21 hours, the 24th was captured just now.
    const auto hours = std::int64_t(tiles_.size()) % 24;  // one after the other
    place.captureDate = LocalWorld::Now() - hours * 3'600'000;
    WearInTime(place);
  }
}

std::size_t Land::GroundAt(int x, int y) const {
  if (y < 0 || std::size_t(y) >= rows_.size()) return kWater;
  const std::string& row = rows_[std::size_t(y)];
  return x < 0 || std::size_t(x) >= row.size() ? kWater : kGrounds.find(row[std::size_t(x)]);
}

bool Land::IsFree(int x, int y) const {
  const std::size_t ground = GroundAt(x, y);
  return ground != kWater && ground != kMountains && !Find(x, y);
}

const Server::TileData* Land::Find(int x, int y) const {
  const auto tile = tiles_.find({x, y});
  return tile == tiles_.end() ? nullptr : &tile->second;
}

Server::TileData Land::Look(const Server::Coord& place) const {
  const Server::TileData* known = Find(place.x, place.y);
  const auto ground = definitions_.terrainIndexRemap.at(GroundAt(place.x, place.y)).enumValue;
  Server::TileData tile =
      known ? *known : Server::TileData{.position = place, .terrainType = ground};
  const double hours = double(LocalWorld::Now() - tile.lastHPUpdateTime) / 3'600'000;
  const std::int32_t whole = WholeHP(tile);
  // With 300 of 1000 hit points and a recovery of 0.1 an hour, half an hour adds 50. The smaller
  // value is taken before the cast, so a time of 0, which is ages ago, gives the whole without
  // overflowing.
  tile.fieldHP = std::int32_t(
      std::min<double>(whole, tile.fieldHP + std::floor(hours * RecoveryOf(tile) * whole)));
  return tile;
}

std::int32_t Land::WholeHP(const Server::TileData& tile) const {
  return std::int32_t(settings_[GlobalSettings::InitialFieldHP]) +
         (tile.bases.empty() ? 0 : tile.bases.front().fieldHPBoost);
}

double Land::RecoveryOf(const Server::TileData& tile) const {
  const double own = settings_[GlobalSettings::FieldHPRecoveryPerHour];
  if (tile.bases.empty()) return own;
  const Server::BaseTileData& base = tile.bases.front();
  const auto kind =
      std::ranges::find(definitions_.entities, base.baseType, &Server::EntityDefinition::type);
  if (kind == definitions_.entities.end() || kind->fieldHPRecoveryPerHour <= 0) return own;
  return kind->fieldHPRecoveryPerHour * (base.baseLevel * kind->fieldHPRecoveryLevelMultiplier + 1);
}

void Land::Damage(const Server::Coord& place, std::int32_t hitPoints) {
  // What has recovered so far counts first, since the new time below starts the recovery afresh.
  const std::int32_t now = Look(place).fieldHP;
  Server::TileData& tile = At(place);
  tile.fieldHP = std::max(0, now - hitPoints);
  tile.lastHPUpdateTime = LocalWorld::Now();
}

Server::TileData& Land::At(const Server::Coord& place) {
  // A tile that is stored already keeps its old hit points and their time; Look's result is
  // dropped. References stay good until Clear, as a std::map doesn't move its entries.
  return tiles_.try_emplace({place.x, place.y}, Look(place)).first->second;
}

const std::string& Land::OwnerOf(const Server::TileData& tile) const {
  static const std::string nobody;
  return tile.playerIdIndex == 0 ? nobody
                                 : region_.playerIdTable.at(std::size_t(tile.playerIdIndex) - 1);
}

void Land::Give(Server::TileData& tile, const std::string& playerId) {
  std::vector<std::string>& owners = region_.playerIdTable;
  const auto owner = std::ranges::find(owners, playerId);
  // Owners count from 1, as 0 is nobody. A new one gets the place that push_back fills below: with
  // 2 in the table, 3.
  tile.playerIdIndex = std::int32_t(owner - owners.begin()) + 1;
  tile.captureDate = LocalWorld::Now();
  tile.lastHPUpdateTime = 0;
  tile.degradationLevel = 0;
  WearInTime(tile);
  if (owner == owners.end()) owners.push_back(playerId);
}

/// Unless it is somebody else's by then. A resource base takes care of its land.
void Land::WearInTime(const Server::TileData& tile) {
  game_.After(std::chrono::milliseconds(tile.captureDate + kFreshTime - LocalWorld::Now()),
              [this, place = *tile.position, since = tile.captureDate] {
                const Server::TileData* held = Find(place.x, place.y);
                // The date tells whether this is still the same capture. Land that was cleared has
                // none, and land that was given away has another one with its own timer.
                if (!held || held->captureDate != since) return;
                if (!held->bases.empty() && held->bases.front().baseType == Entities::ResourceBase)
                  return;
                At(place).degradationLevel = 1;
                Tell({place});
              });
}

void Land::Tell(const std::vector<Server::Coord>& places) {
  for (const Server::Coord& place : places) {
    Server::MapDataRegion region = region_;
    region.xMin = region.xMax = place.x;
    region.yMin = region.yMax = place.y;
    region.fullTiles = {Look(place)};
    game_.Tell(Server::RegionResponse{
        .mapRegion = region, .lastUpdate = LocalWorld::Now(), .isBroadcast = true});
  }
  changed();
}
