#pragma once

#include "model/ServerStateBase.h"
#include "model/map/TileContainer.h"

enum class ReportTypes : std::int32_t;
namespace Server {
struct RegionResponse;
struct TileListResponse;
}  // namespace Server

/// The places that reports speak of, also those that the world map does not know at present. These
/// are fetched, all of a page at once, and stay up to date until other reports are listed.
class BaseReportTiles : public ServerStateBase<BaseReportTiles> {
 public:
  /// None where it must be asked for.
  Ref<Tile> Find(Vector2 location);

  /// Some that were asked for are there, or have changed.
  static Global<Event<>> _onTilesUpdated;

 protected:
  void OnCreate() override;
  void OnLateUpdate() override;
  void ResetState() override;

 private:
  void RequestMissingTiles();
  void Request(const std::vector<Server::Coord>& places);
  void OnTileListResponse(const Server::TileListResponse& response);
  void OnMapResponse(const Server::RegionResponse& response);

  TileContainer tiles_{5, 5};
  DictionaryWithDefault<std::int32_t, bool> missing_;  // by cell: whether it was asked for
  bool isReset_ = false;
};
