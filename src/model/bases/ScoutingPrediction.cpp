// What scouting around the player's frontier bases may still find.
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/TileStates.h"
#include "model/bases/BaseState.h"
#include "model/map/MapData.h"
#include "model/map/MapOverviewData.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "protocol/Map.h"

namespace {

/// By which settings an objective appears.
struct Spawnable {
  Entities type;
  // The names of the settings, not their values; these are looked up anew for each prediction.
  GlobalSettings searchRadius, scoutLevel, perTile, perTileAndLevel, additional;
};

constexpr Spawnable kSpawnables[] = {
    {Entities::Ruin, GlobalSettings::FrontierBaseRuinSearchRadius, GlobalSettings::RuinScoutLevel,
     GlobalSettings::FrontierBaseRuinTileMultiplierBase,
     GlobalSettings::FrontierBaseRuinTileMultiplierStep,
     GlobalSettings::AdditionalPremiumScoutingRuins},
    {Entities::RaidBoss, GlobalSettings::FrontierBaseRaidBossSearchRadius,
     GlobalSettings::RaidBossScoutLevel, GlobalSettings::FrontierBaseRaidBossTileMultiplierBase,
     GlobalSettings::FrontierBaseRaidBossTileMultiplierStep,
     GlobalSettings::AdditionalPremiumScoutingRaidBosses}};

// Estimates how many objectives of a kind may still appear on so many tiles. The yield per tile
// grows with the scout level, and those that the overview already counts are taken off. With level
// 5, 0.01 per tile and 0.002 per level, a tile yields 0.02; 120 tiles give 2.4, rounded down to 2.
// With 1 additional and 3 known, 1 + 2 + 1 - 3 leaves 1.
int ExpectedCount(const Spawnable& objective, int tiles) {
  const auto level = float(GameDefinitions::GlobalSettingAsInt(objective.scoutLevel));
  const float perTile = GameDefinitions::GlobalSettingAsFloat(objective.perTile) +
                        level * GameDefinitions::GlobalSettingAsFloat(objective.perTileAndLevel);
  const auto additional = float(GameDefinitions::GlobalSettingAsInt(objective.additional));
  const auto known = float(MapOverviewData::Instance->GetObjectiveCount(objective.type));
  // More known objectives than expected would give a negative number, which would eat into the
  // count of the other kind when the two are added up.
  return ToInt(std::max(0.0f, additional + std::floor(perTile * float(tiles)) + 1 - known));
}

// A tile whose terrain has no definition counts as closed. One that is occupied still counts as
// open if its occupant is allied to the player.
bool IsOpenLand(const Tile& tile) {
  const Ref<TerrainDefinition>& terrain = GameDefinitions::Terrains[tile.Terrain];
  return terrain && terrain->traversable && tile.BuildingType != Entities::Monument &&
         !tile.IsLargeBuilding && tile.ProtectionPrivacyId.empty() &&
         (tile.OccupiedBy == TileStates::Empty || tile.alliedToLocalPlayer());
}

// Looks at the tile itself and its eight neighbours, cut off at the map's edge: for (0, 5) on a
// map that begins at 0, columns 0 to 1 and rows 4 to 6. Tiles that are not loaded count as having
// no base.
bool HasBaseAround(const TileContainer& map, const Grid::Region& bounds, int x, int y) {
  Grid::Region around(x, y);
  around.Grow(1);
  around = around.IntersectionWith(bounds);
  for (int column = around.xMin; column <= around.xMax; ++column) {
    for (int row = around.yMin; row <= around.yMax; ++row) {
      const Ref<Tile>& tile = map.GetTile(column, row);
      if (tile && tile->TileBase) return true;
    }
  }
  return false;
}

}  // namespace

int BaseState::SearchRadiusOfAll() {
  int radius = 0;
  for (const Spawnable& objective : kSpawnables) {
    radius = std::max(radius, GameDefinitions::GlobalSettingAsInt(objective.searchRadius)) + 1;
  }
  return radius;
}

// Goes column by column, so the first tile found is one with the lowest x. PredictScoutingResults
// relies on there being a first tile to place its region. The result is empty until the local
// player is known, because the bounds of the map come from him.
std::vector<Ref<Tile>> BaseState::GetSpawnableTiles(int searchRadius, Vector2 baseLocation) {
  std::vector<Ref<Tile>> found;
  if (!PlayerState::me) return found;
  const TileContainer& map = MapData::MainTileContainer();
  const Grid::Region& bounds = PlayerState::me->MapBounds;
  const Grid::Region search =
      Grid::Region::Around(baseLocation, searchRadius).IntersectionWith(bounds);
  for (int x = search.xMin; x <= search.xMax; ++x) {
    for (int y = search.yMin; y <= search.yMax; ++y) {
      const Ref<Tile>& tile = map.GetTile(x, y);
      if (tile && IsOpenLand(*tile) && !HasBaseAround(map, bounds, x, y)) found.push_back(tile);
    }
  }
  return found;
}

// Adds up the expected counts of all kinds, each with its own search radius, into one prediction
// for the base. The region shown is the surroundings of a single tile, the first one found for the
// first kind that has any.
void BaseState::PredictScoutingResults(const Base& frontierBase) {
  int count = 0;
  Ref<Tile> first;
  for (const Spawnable& objective : kSpawnables) {
    const std::vector<Ref<Tile>> tiles = GetSpawnableTiles(
        GameDefinitions::GlobalSettingAsInt(objective.searchRadius), frontierBase.Location);
    if (tiles.empty()) continue;
    if (!first) first = tiles.front();
    count += ExpectedCount(objective, int(tiles.size()));
  }
  // Also keeps the next line from using a missing tile: without any tile the count is still 0.
  if (count < 1) return;
  predictions_[frontierBase.ServerId] = {.Region = Grid::Region::Around(first->Location, 1),
                                         .SpawnCount = count};
}

// Builds all predictions anew, so those of bases that are gone or have lost their chance
// disappear. Each id in frontierBases_ must also be in playerBases_, since the base is fetched
// from there.
void BaseState::RefreshScoutingPredictions() {
  predictions_.Clear();
  for (const auto& [id, region] : frontierBases_) PredictScoutingResults(*playerBases_.At(id));
  isPredicted_ = true;
  _onFrontierBasePredictionsComplete(predictions_);
}

bool BaseState::ShouldRefreshPrediction(const Grid::Region& changed) const {
  for (const auto& [id, region] : frontierBases_) {
    if (region.Overlaps(changed)) return true;
  }
  // The region of a prediction is checked as well, since it is what the player is shown.
  for (const auto& [id, prediction] : predictions_) {
    if (prediction.Region.Overlaps(changed)) return true;
  }
  return false;
}

/// The first prediction waits until it is known which objectives there are.
void BaseState::OnMapResponse(const Server::RegionResponse& response) {
  // Until the list has arrived and the first prediction is made, each further response asks for it
  // again.
  if (!isPredicted_) {
    MapOverviewData::Instance->GetTileList(MapOverviewData::DataType::Objectives,
                                           {this, &BaseState::RefreshScoutingPredictions});
  } else if (ShouldRefreshPrediction(Grid::Region(*response.mapRegion))) {
    RefreshScoutingPredictions();
  }
}

void BaseState::OnUpdateDetailedTileInfo(const Server::UpdateDetailedTileInfo& update) {
  // Only the position comes from the update; which base stands there is read from the tile in the
  // map.
  const Ref<Tile>& tile = MapData::MainTileContainer().GetTile(*update.tile->position);
  if (!tile || !tile->TileBase) return;
  if (frontierBases_.ContainsKey(tile->TileBase->baseId.value_or(""))) RefreshScoutingPredictions();
}
