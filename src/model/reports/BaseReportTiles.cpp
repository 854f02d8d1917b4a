/*
 * Finds the tile for a place in a report, first on the world map, then among tiles fetched for
 * reports. A miss in Find is noted as Wanted, and the late update asks for all such cells in one
 * request and marks them Asked. A cell leaves missing_ when its tile comes, or becomes Failed when
 * the request ends without it. _onTilesUpdated tells listeners to call Find again.
 */
#include "model/reports/BaseReportTiles.h"

#include <utility>

#include "model/map/MapData.h"
#include "model/reports/ReportState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Map.h"

MEMBERS(BaseReportTiles)

Global<Event<>> BaseReportTiles::_onTilesUpdated;

void BaseReportTiles::OnEnable() {
  Listen(GameServer4X::_tileListResponse, &BaseReportTiles::OnTileListResponse);
  Listen(MapData::onMapResponse, &BaseReportTiles::OnMapResponse);
  Listen(ReportState::_onUpdateReportState, [this](ReportTypes, bool, int) {
    // Failed cells are forgotten too, so they get another try with the new reports.
    ResetState();
    isReset_ = true;
  });
}

void BaseReportTiles::OnLateUpdate() {
  // The event comes before the request, so that cells missed by listeners in it are asked for in
  // this same update.
  if (std::exchange(isReset_, false)) _onTilesUpdated();  // rows that are still shown ask again
  RequestMissingTiles();
}

void BaseReportTiles::ResetState() {
  tiles_.Clear();
  missing_.Clear();
}

Ref<Tile> BaseReportTiles::Find(Vector2 location) {
  const Ref<Tile>& shown = MapData::MainTileContainer().GetTile(location);
  if (shown && !shown->IsFake) return shown;
  if (const Ref<Tile>& own = tiles_.GetTile(location)) return own;
  const IntVector2 cell = IntVector2::FromVector2(location);
  // A cell that is already noted keeps its state: Wanted again would repeat a running request, or
  // ask without end for a failed one.
  if (!missing_.ContainsKey(cell.GetHashCode())) missing_.Set(cell.GetHashCode(), Search::Wanted);
  return {};
}

bool BaseReportTiles::IsAwaited(Vector2 location) const {
  const std::int32_t key = IntVector2::FromVector2(location).GetHashCode();
  // ContainsKey has to be asked first, since a default Search equals Wanted.
  return missing_.ContainsKey(key) && missing_[key] != Search::Failed;
}

void BaseReportTiles::RequestMissingTiles() {
  std::vector<Server::Coord> places;
  for (auto&& [key, search] : missing_) {
    if (search != Search::Wanted) continue;
    // The keys must be hashes that HashToGrid can turn back into the cell.
    const IntVector2 cell = MapData::HashToGrid(key);
    places.push_back({cell.x, cell.y});
    search = Search::Asked;
  }
  if (!places.empty()) Request(places);
}

void BaseReportTiles::Request(const std::vector<Server::Coord>& places) {
  GameServer4X::Send(Server::TileListRequest{.coordinates = places},
                     IfCutOff({this, [this, places] { Request(places); }},
                              {this, [this, places](int messageId, int status) {
                                 // This also follows a success: cells that the answer has brought
                                 // have left missing_ by then, so only the rest fail.
                                 if (!IsCutOff(messageId, status)) GiveUp(places);
                               }}));
}

/// What the server refuses, or leaves out of its answer, is not there.
void BaseReportTiles::GiveUp(const std::vector<Server::Coord>& places) {
  bool isMissing = false;
  for (const Server::Coord& place : places) {
    const std::int32_t key = MapData::GridToHash(place.x, place.y);
    // Found already, or dropped by a reset.
    if (!missing_.ContainsKey(key)) continue;
    missing_.Set(key, Search::Failed);
    isMissing = true;
  }
  if (isMissing) _onTilesUpdated();
}

void BaseReportTiles::OnTileListResponse(const Server::TileListResponse& response) {
  if (!response.mapRegion) return;
  bool isNew = false;
  for (const Server::TileData& tile : response.mapRegion->fullTiles) {
    if (!tile.position) continue;
    const std::int32_t key = MapData::GridToHash(tile.position->x, tile.position->y);
    // Tiles that nobody here waits for are ignored. One that AddTile does not take stays missing.
    if (!missing_.ContainsKey(key) || !tiles_.AddTile(tile, *response.mapRegion)) continue;
    missing_.Remove(key);
    isNew = true;
  }
  if (isNew) _onTilesUpdated();
}

void BaseReportTiles::OnMapResponse(const Server::RegionResponse& response) {
  if (!response.isBroadcast) return;
  bool hasChanged = false;
  for (const Server::TileData& tile : response.mapRegion->fullTiles) {
    // Only tiles held already are updated, so broadcasts do not make the store grow.
    if (!tile.position || !tiles_.GetTile(*tile.position)) continue;
    hasChanged |= bool(tiles_.AddTile(tile, *response.mapRegion));
  }
  if (hasChanged) _onTilesUpdated();
}
