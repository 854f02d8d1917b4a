#pragma once

#include "model/ServerStateBase.h"
#include "model/map/TileContainer.h"
#include "net/AckHandler.h"

namespace Server {
struct RegionResponse;
struct TileListResponse;
}  // namespace Server

/// Two lists of tiles that the server tells of wherever they are: the player's own, and those that
/// hold an objective. They are fetched when they are first wanted, and stay up to date from then.
class MapOverviewData : public ServerStateBase<MapOverviewData> {
 public:
  enum class DataType { OwnedTiles, Objectives };
  using Tiles = std::vector<Ref<Tile>>;

  /// Calls back at once where the list is known. Of a request that failed only `answered` hears.
  void GetTileList(DataType type, Callback<void(const Tiles&)> receive, AckHandler answered = {});
  /// Of those that are known.
  int GetObjectiveCount(Entities objectiveType) const;
  static bool IsObjective(Entities type);

  static Global<Event<>> _onOwnedTilesUpdated, _onObjectiveTilesUpdated;

 protected:
  void OnEnable() override;
  void ResetState() override;

 private:
  TileContainer& List(DataType type) {
    return type == DataType::OwnedTiles ? ownedTiles_ : objectives_;
  }
  void OnTilesListResponse(const Server::TileListResponse& response);
  void OnMapResponse(const Server::RegionResponse& response);
  bool UpdateOwned(const Server::TileData& tile, const Server::MapDataRegion& region);
  bool UpdateObjective(const Server::TileData& tile, const Server::MapDataRegion& region);

  // Empty until they were fetched.
  TileContainer ownedTiles_{100, 100}, objectives_{100, 100};
};
