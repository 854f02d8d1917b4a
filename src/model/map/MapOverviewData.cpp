/*
 * Keeps two tile lists in step with the server. GetTileList sends a request for a list that is
 * empty, OnTilesListResponse replaces the list with the answer, and OnMapResponse then applies
 * broadcast changes tile by tile. An empty list counts as one that was not fetched, so broadcasts
 * leave it alone and the next GetTileList asks again.
 */
#include "model/map/MapOverviewData.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "enums/Entities.h"
#include "model/map/MapData.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "protocol/Map.h"

MEMBERS(MapOverviewData)

Global<Event<>> MapOverviewData::_onOwnedTilesUpdated;
Global<Event<>> MapOverviewData::_onObjectiveTilesUpdated;

namespace {

MapOverviewData::Tiles AllOf(const TileContainer& container) {
  MapOverviewData::Tiles all;
  for (const auto& [key, tile] : container.TileDictionary()) all.push_back(tile);
  return all;
}

void Replace(TileContainer& list, const Server::MapDataRegion& region) {
  list.Clear();
  for (const Server::TileData& tile : region.fullTiles) list.AddTile(tile, region);
}

}  // namespace

void MapOverviewData::OnEnable() {
  Listen(GameServer4X::_tileListResponse, &MapOverviewData::OnTilesListResponse);
  Listen(MapData::onMapResponse, &MapOverviewData::OnMapResponse);
}

void MapOverviewData::ResetState() {
  ownedTiles_.Clear();
  objectives_.Clear();
}

void MapOverviewData::GetTileList(DataType type, Callback<void(const Tiles&)> receive,
                                  AckHandler answered) {
  // A known list needs no request, so `answered` gets -1 in place of a message id and status 0,
  // after `receive` has run.
  if (List(type).TileCount() > 0) {
    receive(AllOf(List(type)));
    return answered(-1, 0);
  }
  GameServer4X::Send(Server::TileListRequest{.ownedTiles = type == DataType::OwnedTiles,
                                             .objectives = type == DataType::Objectives},
                     {this, [=, this](int messageId, int status) {
                        // The tiles are read from the list and not from the answer, so
                        // OnTilesListResponse must have filled it by now.
                        if (IsHandled(status)) receive(AllOf(List(type)));
                        answered(messageId, status);
                      }});
}

int MapOverviewData::GetObjectiveCount(Entities objectiveType) const {
  return int(std::ranges::count_if(objectives_.TileDictionary(), [&](const auto& entry) {
    return entry.value->BuildingType == objectiveType;
  }));
}

bool MapOverviewData::IsObjective(Entities type) {
  using enum Entities;
  return type == Tower || type == DebrisTower || type == Ruin || type == RaidBoss ||
         type == DarkShrine;
}

void MapOverviewData::OnTilesListResponse(const Server::TileListResponse& response) {
  if (!response.mapRegion) return;
  if (response.ownedTiles) Replace(ownedTiles_, *response.mapRegion);
  if (response.objectives) Replace(objectives_, *response.mapRegion);
}

/// What the server tells without being asked has changed somewhere on the map.
void MapOverviewData::OnMapResponse(const Server::RegionResponse& response) {
  if (!response.isBroadcast) return;
  const Server::MapDataRegion& region = *response.mapRegion;
  bool ownedChanged = false, objectivesChanged = false;
  for (const Server::TileData& tile : region.fullTiles) {
    // Both updates dereference the position, so a tile without one is left out here.
    if (!tile.position) continue;
    // `|=` evaluates its right side even when the flag is set already; `||` would skip the updates
    // after the first change.
    ownedChanged |= UpdateOwned(tile, region);
    objectivesChanged |= UpdateObjective(tile, region);
  }
  // Told once after the whole region, so listeners find the list complete.
  if (ownedChanged) _onOwnedTilesUpdated();
  if (objectivesChanged) _onObjectiveTilesUpdated();
}

bool MapOverviewData::UpdateOwned(const Server::TileData& tile,
                                  const Server::MapDataRegion& region) {
  // One tile added to an empty list would make GetTileList take it for the whole list.
  if (ownedTiles_.TileCount() == 0) return false;
  const bool isOwned = PlayerState::IsMe(Tile::GetPlayerIdFromTileData(tile, region));
  // Neither the player's nor listed, so there is nothing to do. A listed tile that he has lost
  // goes on to Remove.
  if (!isOwned && !ownedTiles_.GetTile(*tile.position)) return false;
  if (isOwned) {
    ownedTiles_.AddTile(tile, region);
  } else {
    ownedTiles_.Remove(*tile.position);
  }
  return true;
}

bool MapOverviewData::UpdateObjective(const Server::TileData& tile,
                                      const Server::MapDataRegion& region) {
  if (objectives_.TileCount() == 0) return false;
  // Only the base that the player may see counts, so a tile whose visible base is no longer an
  // objective leaves the list.
  const Server::BaseTileData* base = TileDataExtensions::GetFilteredBase(tile);
  const bool isObjective = base && IsObjective(base->baseType);
  if (!isObjective && !objectives_.GetTile(*tile.position)) return false;
  if (isObjective) {
    objectives_.AddTile(tile, region);
  } else {
    objectives_.Remove(*tile.position);
  }
  return true;
}
