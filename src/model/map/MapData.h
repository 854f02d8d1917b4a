#pragma once

#include "model/ServerStateBase.h"
#include "model/map/TileContainer.h"

class PropertyList;
namespace Server {
struct Coord;
struct MapChunksDirty;
struct RegionResponse;
struct UpdateDetailedTileInfo;
}  // namespace Server

/// The world map as far as the player has seen it. It asks the server for the chunks around the
/// place that the player looks at, hears of changes there, and forgets what was not looked at for
/// the longest time.
class MapData : public ServerStateBase<MapData> {
 public:
  /// Above so many tiles, one chunk is forgotten in each frame.
  static constexpr int tilesInMemoryThreshold = 6102;

  /// Asks for the chunks around a cell, unless they are there and watched already.
  static void RequestCurrentMapView(int currentX, int currentY);
  /// The server has lost track of what the player looks at, or tells more or less of it now: it is
  /// asked for anew when the map shows it.
  static void ForgetView();
  /// Asks once for a rectangle, without hearing of its changes. `answered` is called when it is
  /// there, or refused.
  static void RequestRegionMapData(const Grid::Region& region,
                                   const Callback<void()>& answered = {});

  /// Its MapBounds are the player's.
  static TileContainer& MainTileContainer() { return Instance->mainContainer_; }
  static int TileCount() { return MainTileContainer().TileCount(); }
  static int ChunkCount() { return int(Instance->loadedChunks_.size()); }

  /// Whether land that the player could capture is marked. Kept on the device.
  static bool ShowLinkedLand() { return showLinkedLand_; }
  static void SetShowLinkedLand(bool show);

  /// The tiles of a region, or the details of one, are new, or now show otherwise.
  static Global<Event<const Grid::Region&>> onTilesChanged, onTilesChangedDetailed;
  static Global<Event<>> onViewForgotten;
  /// The chunks around another place were asked for.
  static Global<Event<>> onUserTriggeredMapRequest;
  /// The server has refused that. They are asked for again as soon as the player moves.
  static Global<Event<>> onMapRequestRefused;
  /// The tiles of a response are there, and onTilesChanged follows.
  static Global<Event<const Server::RegionResponse&>> onMapResponse;

  /// The key of a cell, or of a chunk.
  static constexpr std::int32_t GridToHash(int x, int y) { return IntVector2{x, y}.GetHashCode(); }
  static constexpr IntVector2 HashToGrid(std::int32_t key) {
    return {(key & 0xFFFF) - 4096, (key >> 16) - 4096};
  }
  /// One of so many choices, always the same for a cell; 0 where there is nothing to choose from.
  static int CoordToRandom(int x, int y, int range);

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnUpdate() override;
  void ResetState() override;

 private:
  struct LoadedChunk {
    std::int64_t lastRequested = 0;
    std::int64_t lastUpdated = 0;  // as the server counts; 0 before its first answer
  };
  using Monitored = Dictionary<std::int32_t, bool>;

  void RefreshOwners();
  void RefreshMapBounds();
  void RequestView();
  void OnViewRefused();
  void RequestChunk(IntVector2 chunk);
  void LoadRegionResponse(const Server::RegionResponse& response);
  void StampChunks(const Server::RegionResponse& response);
  void OnMapChunksDirty(const Server::MapChunksDirty& dirty);
  void LoadDetailedTileInfo(const Server::UpdateDetailedTileInfo& update);
  void TellOfChanges(Grid::Region region);
  void RemoveOldestChunk();
  void Save(PropertyList& properties);
  void Load(const PropertyList& properties, bool isNewFile);

  static Global<bool> showLinkedLand_;

  TileContainer mainContainer_{8192, 1024};
  std::optional<IntVector2> view_;  // what was asked for last: the chunks around it
  Dictionary<std::int32_t, LoadedChunk> loadedChunks_;
  Monitored monitoredChunks_;
};
