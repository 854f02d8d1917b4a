/*
 * Keeps the tiles of the world map up to date around the place that the player looks at.
 * RequestCurrentMapView asks the server for a window of chunks and has them watched; answers go
 * through LoadRegionResponse into mainContainer_, and listeners are told of the changed region.
 * view_ is the cell last asked for, monitoredChunks_ holds the chunks being watched, and
 * loadedChunks_ holds the times of each chunk requested. These times tell the server how old the
 * data is, and tell RemoveOldestChunk what to drop when there are too many tiles.
 */
#include "model/map/MapData.h"

#include "definitions/GameDefinitions.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "enums/Teleports.h"
#include "model/alliance/AllianceState.h"
#include "model/bases/TeleportState.h"
#include "model/map/MapFacts.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "net/ServerTime.h"
#include "protocol/Map.h"
#include "saving/PropertyStore.h"

MEMBERS(MapData)

Global<Event<const Grid::Region&>> MapData::onTilesChanged;
Global<Event<const Grid::Region&>> MapData::onTilesChangedDetailed;
Global<Event<>> MapData::onViewForgotten;
Global<Event<>> MapData::onUserTriggeredMapRequest;
Global<Event<>> MapData::onMapRequestRefused;
Global<Event<const Server::RegionResponse&>> MapData::onMapResponse;
Global<bool> MapData::showLinkedLand_{true};

namespace {

constexpr int kRequestThreshold = 4;  // cells that the view may leave its chunk by
constexpr std::string_view kShowLinkedLandKey = "show_linked_land";

// The key holds both coordinates, so HashToGrid can turn it back into the chunk: (1,2) becomes
// 4097 + 4098 * 65536.
std::int32_t KeyOf(IntVector2 chunk) { return chunk.GetHashCode(); }

/// While the player chooses a place for his city, each answer tells anew which ones are possible.
Server::RegionRequest RequestFor(const Grid::Region& region) {
  // x and y start out as the lower corner of the region; RequestView puts the player's cell there
  // instead.
  const bool isChoosing = *MapFacts::InTeleportType != Teleports();
  return {.x = region.xMin,
          .y = region.yMin,
          .xMin = region.xMin,
          .yMin = region.yMin,
          .xMax = region.xMax,
          .yMax = region.yMax,
          .validateTeleportType = isChoosing ? TeleportState::PlayersTeleport() : Teleports()};
}

}  // namespace

void MapData::OnCreate() {
  ServerStateBase::OnCreate();
  Grid::Init();  // for definitions that were there before
  // Lets other code have the view requested anew without knowing MapData.
  MapFacts::ReRequestVisibleArea = {this, [] { ForgetView(); }};
  RefreshMapBounds();
  PropertyStore::AddSaveHandler({this, &MapData::Save});
  PropertyStore::AddLoadHandler({this, &MapData::Load});
  GameFacts::MapTiles = {this, [] { return TileCount(); }};
  GameFacts::MapChunks = {this, [] { return ChunkCount(); }};
}

void MapData::OnEnable() {
  Listen(GameDefinitions::_onDefinitionsUpdated, [] { Grid::Init(); });
  Listen(GameServer4X::_regionResponse, &MapData::LoadRegionResponse);
  Listen(GameServer4X::_mapChunksDirty, &MapData::OnMapChunksDirty);
  Listen(GameServer4X::_onUpdateDetailedTileInfo, &MapData::LoadDetailedTileInfo);
  Listen(PlayerState::_onPlayersUpdated, &MapData::RefreshOwners);
  Listen(PlayerState::_onPlayerMapBoundsUpdated, &MapData::RefreshMapBounds);
  const auto onOtherAllies = [this] {
    RefreshOwners();
    ForgetView();  // some of what stands there is for members only
  };
  Listen(AllianceState::OnPlayerJoinedAlliance, onOtherAllies);
  Listen(AllianceState::OnPlayerLeftAlliance, onOtherAllies);
  const auto onMembers = [this](const Ref<AllianceData>& alliance) {
    // Changes within other alliances do not alter how tiles stand to the player.
    if (PlayerState::me && PlayerState::me->Alliance() == alliance) RefreshOwners();
  };
  Listen(AllianceState::OnMemberListUpdated, onMembers);
  Listen(AllianceState::OnAllianceUpdated, onMembers);
}

/// How their owners stand to the player may have changed.
void MapData::RefreshOwners() {
  // No region comes back where nothing changed, and then no listener is troubled.
  if (const auto changed = mainContainer_.RefreshPlayerOccupiedTiles()) TellOfChanges(*changed);
}

/// What lies around them shows them, too.
void MapData::TellOfChanges(Grid::Region region) {
  region.Grow(1);
  onTilesChanged(region);
}

void MapData::RefreshMapBounds() {
  if (PlayerState::me) mainContainer_.MapBounds = PlayerState::me->MapBounds;
}

void MapData::OnUpdate() {
  // Drops at most one chunk per update, which is 256 cells at a chunk size of 16, so a large
  // surplus shrinks over several updates.
  if (mainContainer_.TileCount() > tilesInMemoryThreshold) RemoveOldestChunk();
}

// All four go together: times left behind for chunks without tiles would make the server believe
// that their data is still here.
void MapData::ResetState() {
  mainContainer_.Clear();
  monitoredChunks_.Clear();
  loadedChunks_.Clear();
  view_.reset();
}

// Sends nothing itself. Without view_, the next RequestCurrentMapView cannot return early, even
// for the same cell. monitoredChunks_ stays, so chunks already watched are not listed again.
void MapData::ForgetView() {
  Instance->view_.reset();
  onViewForgotten();
}

void MapData::RequestCurrentMapView(int currentX, int currentY) {
  const IntVector2 cell = Grid::NearestCell(currentX, currentY);
  std::optional<IntVector2>& view = Instance->view_;
  if (view) {
    // Measured from the chunk of the last view, not from its cell. If that chunk covers 0 to 15,
    // columns -4 to 19 ask for nothing and 20 does, so moving to and fro across a border does not
    // cause a request each time.
    Grid::Region near = Grid::Region::FromChunk(Grid::GridToChunk(view->x, view->y));
    near.Grow(kRequestThreshold);
    if (near.Contains(cell.x, cell.y)) return;
  }
  view = cell;
  Instance->RequestView();
}

// view_ must be set. The window has up to 3 by 3 chunks, fewer at the edge of the map.
void MapData::RequestView() {
  const IntVector2 cell = *view_;
  const Grid::Region window = Grid::Region::GridToChunk3x3(cell.x, cell.y);
  Server::RegionRequest request = RequestFor(window);
  request.x = cell.x;
  request.y = cell.y;
  request.monitorChunks = true;

  const std::int64_t now = ServerTime::CurrentTimeMS();
  Monitored monitored;
  // The window starts at the first cell of a chunk, so steps of one chunk size meet each chunk
  // exactly once.
  for (int x = window.xMin; x <= window.xMax; x += Grid::ChunkSize()) {
    for (int y = window.yMin; y <= window.yMax; y += Grid::ChunkSize()) {
      const IntVector2 chunk = Grid::GridToChunk(x, y);
      LoadedChunk& loaded = loadedChunks_[KeyOf(chunk)];
      loaded.lastRequested = now;
      monitored[KeyOf(chunk)] = true;
      // Only chunks that are new to the window are listed. After a move by one chunk to the side,
      // away from the edges, six of the nine are watched already and three are listed.
      if (monitoredChunks_.ContainsKey(KeyOf(chunk))) continue;
      request.chunkList.push_back({.x = chunk.x, .y = chunk.y, .lastUpdate = loaded.lastUpdated});
    }
  }
  for (int x = window.xMin; x <= window.xMax; ++x) {
    for (int y = window.yMin; y <= window.yMax; ++y) mainContainer_.AddTile(x, y);
  }
  // Replaced only now, since the loop above compares with the former set. Chunks that left the
  // window are thereby open to RemoveOldestChunk.
  monitoredChunks_ = std::move(monitored);
  GameServer4X::Send(request,
                     IfCutOff({this,
                               [this] {
                                 // The view may have been forgotten or reset while the request was
                                 // on its way; then there is nothing to repeat.
                                 if (!view_) return;
                                 monitoredChunks_.Clear();  // the server never heard of them
                                 RequestView();
                               }},
                              {this, [this](int, int status) {
                                 if (IsRefused(status)) OnViewRefused();
                               }}));
  onUserTriggeredMapRequest();
}

// Clears both, so that the next RequestCurrentMapView asks again even for the same cell and lists
// every chunk of its window.
void MapData::OnViewRefused() {
  monitoredChunks_.Clear();
  view_.reset();
  onMapRequestRefused();
}

// Fetches a region once, without having it watched. A request cut off is sent again with the same
// callback, so answered is not called for a lost one; it is called for a refusal, and does not
// learn the status.
void MapData::RequestRegionMapData(const Grid::Region& region, const Callback<void()>& answered) {
  const IntVector2 first = Grid::GridToChunk(region.xMin, region.yMin);
  const IntVector2 last = Grid::GridToChunk(region.xMax, region.yMax);
  for (int x = first.x; x <= last.x; ++x) {
    for (int y = first.y; y <= last.y; ++y) {  // or nobody would ever forget them
      Instance->loadedChunks_[KeyOf({x, y})].lastRequested = ServerTime::CurrentTimeMS();
    }
  }
  GameServer4X::Send(RequestFor(region),
                     IfCutOff({kNoOwner, [=] { RequestRegionMapData(region, answered); }},
                              {kNoOwner, [answered](int, int status) {
                                 if (!IsLost(status)) answered();
                               }}));
}

void MapData::OnMapChunksDirty(const Server::MapChunksDirty& dirty) {
  for (const Server::Coord& chunk : dirty.chunks) RequestChunk({chunk.x, chunk.y});
}

// Fetches one chunk anew, together with the time of the data held. It is repeated after a cut only
// while loadedChunks_ still has the chunk, so one removed in the meantime does not come back.
void MapData::RequestChunk(IntVector2 chunk) {
  LoadedChunk& loaded = loadedChunks_[KeyOf(chunk)];
  loaded.lastRequested = ServerTime::CurrentTimeMS();
  Server::RegionRequest request = RequestFor(Grid::Region::FromChunk(chunk));
  request.chunkList = {{.x = chunk.x, .y = chunk.y, .lastUpdate = loaded.lastUpdated}};
  GameServer4X::Send(request, IfCutOff({this, [this, chunk] {
                                          if (loadedChunks_.ContainsKey(KeyOf(chunk)))
                                            RequestChunk(chunk);
                                        }}));
}

void MapData::LoadRegionResponse(const Server::RegionResponse& response) {
  if (!response.mapRegion) return;
  const Server::MapDataRegion& region = *response.mapRegion;
  int leftOut = 0;
  for (std::int32_t packed : region.packedTiles) {
    // Both kinds of AddTile call report false for a tile that they did not take, which counts as 1
    // here. The log then gets one line per answer instead of one per tile.
    leftOut += !mainContainer_.AddPackedTile(std::uint32_t(packed), region);
  }
  for (const Server::TileData& tile : region.fullTiles) {
    leftOut += !mainContainer_.AddTile(tile, region);
  }
  if (leftOut > 0) {
    VNOutput::LogError(Format("{0} map tiles of {1} name a terrain or an owner that there isn't",
                              leftOut, ToText(Grid::Region(region))));
  }
  // Tiles and times are in place before anyone is told, so listeners that read the map find the
  // new state.
  StampChunks(response);
  onMapResponse(response);
  TellOfChanges(Grid::Region(region));
}

/// Of the chunks that are watched, those that the response brings. Its last column and row do not
/// count: they may be the first of the next chunk.
void MapData::StampChunks(const Server::RegionResponse& response) {
  const Server::MapDataRegion& region = *response.mapRegion;
  // A region one column or row wide has nothing left once its last one is not counted.
  if (region.xMax <= region.xMin || region.yMax <= region.yMin) return;
  const std::int64_t now = ServerTime::CurrentTimeMS();
  const IntVector2 first = Grid::GridToChunk(region.xMin, region.yMin);
  // A region from 0 to 16 thus ends in the chunk of cell 15, and chunk 1, of which it has a single
  // column, is not taken for up to date.
  const IntVector2 last = Grid::GridToChunk(region.xMax - 1, region.yMax - 1);
  for (const auto& [key, is] : monitoredChunks_) {
    const IntVector2 chunk = HashToGrid(key);
    if (!Grid::Region(first.x, last.x, first.y, last.y).Contains(chunk.x, chunk.y)) continue;
    LoadedChunk& loaded = loadedChunks_[key];
    loaded.lastUpdated = response.lastUpdate;
    // A later request time already noted is not set back.
    loaded.lastRequested = std::max(loaded.lastRequested, now);
  }
}

void MapData::LoadDetailedTileInfo(const Server::UpdateDetailedTileInfo& update) {
  const Server::Coord& position = *update.tile->position;
  // Details for a cell that is not held are dropped, but listeners are told all the same. The
  // region is the cell alone, as its neighbours do not show its details.
  if (const Ref<Tile>& tile = mainContainer_.GetTile(position)) {
    tile->RefreshDetailedTileInfo(*update.tile);
  }
  onTilesChangedDetailed(Grid::Region(position.x, position.y));
}

/// Of those that the player doesn't look at.
void MapData::RemoveOldestChunk() {
  // Looks through all entries for the earliest lastRequested among chunks not being watched.
  const Dictionary<std::int32_t, LoadedChunk>::Entry* oldest = nullptr;
  for (const auto& entry : loadedChunks_) {
    if (monitoredChunks_.ContainsKey(entry.key)) continue;
    if (!oldest || entry.value.lastRequested < oldest->value.lastRequested) oldest = &entry;
  }
  // If every chunk is watched, nothing goes, and the number of tiles may stay above the threshold.
  if (!oldest) return;
  // Copied, since the entry that oldest points to ends with the Remove below.
  const std::int32_t key = oldest->key;
  const Grid::Region cells = Grid::Region::FromChunk(HashToGrid(key));
  for (int y = cells.yMin; y <= cells.yMax; ++y) {
    for (int x = cells.xMin; x <= cells.xMax; ++x) mainContainer_.Remove(x, y);
  }
  loadedChunks_.Remove(key);
}

// The same place always gives the same number. The sum is at most 6 + 3 = 9, so a range above 10
// is not used in full. For x -9, y 6 and range 5 it is (2 + 2) % 5 = 4. A range of 0 or less gives
// 0, which avoids dividing by zero.
int MapData::CoordToRandom(int x, int y, int range) {
  return range > 0 ? (std::abs(x % 7) + std::abs(y % 4)) % range : 0;
}

void MapData::SetShowLinkedLand(bool show) {
  // Saves only when the choice really changes.
  if (showLinkedLand_ == show) return;
  showLinkedLand_ = show;
  PropertyStore::Save();
}

void MapData::Save(PropertyList& properties) {
  properties.AddProperty(kShowLinkedLandKey, ShowLinkedLand());
}

void MapData::Load(const PropertyList& properties, bool) {
  // The present value is the fallback, so properties without this key leave the choice as it is.
  // It is set directly, since SetShowLinkedLand would save in the middle of loading.
  showLinkedLand_ = properties.AsBool(kShowLinkedLandKey, ShowLinkedLand());
}
