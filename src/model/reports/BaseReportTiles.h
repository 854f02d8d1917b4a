#pragma once

#include "model/ServerStateBase.h"
#include "model/map/TileContainer.h"

enum class ReportTypes : std::int32_t;
namespace Server {
struct Coord;
struct RegionResponse;
struct TileListResponse;
}  // namespace Server

/// The places that reports speak of, also those that the world map does not know at present. These
/// are fetched, all of a page at once, and stay up to date until other reports are listed.
class BaseReportTiles : public ServerStateBase<BaseReportTiles> {
 public:
  /// None where it must be asked for.
  Ref<Tile> Find(Vector2 location);
  /// It was not found, but may still come.
  bool IsAwaited(Vector2 location) const;

  /// Some that were asked for are there, or have changed.
  static Global<Event<>> _onTilesUpdated;

 protected:
  void OnEnable() override;
  void OnLateUpdate() override;
  void ResetState() override;

 private:
  void RequestMissingTiles();
  void Request(const std::vector<Server::Coord>& places);
  void GiveUp(const std::vector<Server::Coord>& places);
  void OnTileListResponse(const Server::TileListResponse& response);
  void OnMapResponse(const Server::RegionResponse& response);

  TileContainer tiles_{5, 5};
  enum class Search { Wanted, Asked, Failed };
  DictionaryWithDefault<std::int32_t, Search> missing_;  // by cell
  bool isReset_ = false;
};
