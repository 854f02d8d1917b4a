#pragma once

#include <optional>

#include "core/MonoSingleton.h"
#include "map/land/Ground.h"
#include "map/land/TileViews.h"
#include "model/map/MapFacts.h"

class GuiPage;
class MapActivityAlertMessage;
class MapCamera;
class RegionPreview;
class ShowSpecificOverlaysOnly;
class TileSelection;
namespace Server {
struct MapActivityAlert;
struct MapDataRegion;
}  // namespace Server

/// The world map of s_menu_main_map: it follows the camera, asks the server for the land around it,
/// and has that shown by the ground and the views of tiles. Others reach it through MapFacts.
///
/// What belongs to tiles hangs on their views: `tiles->Shown` tells of every view that came or
/// changed, `tiles->Leaving` of those that go, and `mapCamera->ZoomAmount` how near they are.
class MapView : public MonoSingleton<MapView> {
 public:
  ~MapView() override;

  Handle<MapCamera> mapCamera;
  Handle<Ground> ground;
  Handle<TileViews> tiles;
  Handle<TileSelection> selection;
  Handle<GuiPage> mapMenuPage;
  Handle<ShowSpecificOverlaysOnly> overlayHandler;
  /// Of land that the player can't take, while he wants to see which he could.
  Colour darkenedColour{0.58f, 0.58f, 0.58f, 1};
  Handle<MapActivityAlertMessage> mapTileMessage;

  /// Adds what floats above a tile that came or changed, and says whether there was anything: only
  /// so many that have something are set up in each frame. What a changed one had is still there.
  Callback<bool(SimpleTileView&)> SetUpOverlays;
  /// Has that done again for a tile, where it is shown.
  void QueueOverlays(IntVector2 cell);

  /// The land that is shown: the server's, or what the player has kept of it.
  const TileContainer& Tiles() const;
  Grid::Region VisibleArea() const;
  /// Some of that is still on its way.
  bool IsWaiting() const;
  /// Where the player looked last in this session.
  static std::optional<Vector2> LastKnownLocation();

  void MoveTo(const MapViewPageParameters& view);
  /// Has all views built anew.
  void FlushTiles();
  /// Ends the choice of a place to teleport to.
  void CancelTeleportMode(bool moveCameraToCity);

  /// Shows which land the player could take, by a line around it and by darkening all other.
  void UpdateCapturableTileView(bool on, bool savePreference = true);
  void ToggleCapturableTileView();

  bool BookmarkPreview() const { return bool(preview_); }

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnLateUpdate() override;
  void OnDisable() override;
  /// It follows the camera.
  int Order() const override { return 1; }

 private:
  /// Also what lies beyond the player's part of the map: its ground shows.
  Grid::Region Surroundings() const;
  void SetFacts(bool isOpen);
  void ResetState();
  void OpenPreview(const Server::MapDataRegion& region);
  void ClosePreview();
  void Look(const MapViewPageParameters& view);
  void LookAtCity();
  void SetTeleportType(Teleports type);
  void TintLand();
  void ShowWaiting(bool waits);
  void FollowCamera();

  void OnTilesChanged(const Grid::Region& region);
  void OnPlayersUpdated();
  void OnMapActivityAlert(const Server::MapActivityAlert& alert);
  void SetUpPendingOverlays();

  std::optional<IntVector2> cell_;  // in the middle of what is shown
  int reach_ = 0;                   // so many cells to each side of it are
  bool wasPlaced_ = false;          // the camera, in this session
  bool awaitsCity_ = false;         // to look there first
  bool showsLinkedLand_ = true;
  bool waits_ = false;
  std::vector<IntVector2> pendingOverlays_;
  std::unique_ptr<RegionPreview> preview_;
  std::optional<Vector2> beforePreview_;  // where the player looked
};
