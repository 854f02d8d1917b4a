/*
 * Keeps the ground and the tile views in step with the camera. Each late update compares the
 * camera's cell and reach with those last shown; a difference hands the new area to both, which
 * then build a bounded amount per frame. Emptying cell_ is how the rest of the code forces a new
 * look. While a preview is open, its tiles and area stand in for the server's map. The MapFacts
 * callbacks are set on enabling and emptied on disabling, except ResetView, which is set once on
 * creation.
 */
#include "map/land/MapView.h"

#include <algorithm>

#include "assets/BundleDownload.h"
#include "core/device/FeatureSupport.h"
#include "core/scenes/ObjectUtils.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Teleports.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapActivityAlertMessage.h"
#include "map/land/RegionPreview.h"
#include "map/land/TileSelection.h"
#include "model/bases/BaseState.h"
#include "model/map/MapData.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/SessionEvents.h"
#include "protocol/Map.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/ShowSpecificOverlaysOnly.h"
#include "views/tiles/PooledTile.h"
#include "views/tiles/TilePool.h"

MEMBERS(MapView, mapCamera, ground, tiles, selection, mapMenuPage, overlayHandler, darkenedColour,
        mapTileMessage)

using enum GuiPageIdentifier;

namespace {

/// So much is built in one frame: the rest follows, and dragging stays light.
constexpr int kChunksPerFrame = 2, kViewsPerFrame = 64;
constexpr int kOverlaysPerFrame = 1, kOverlaysPerFrameOnStrongDevices = 3;

const std::vector<GuiPageIdentifier> kHiddenByPreview{
    s_overlay_resource_bar, s_overlay_main_menu_bar, s_overlay_map_sidebar};

}  // namespace

// Defined here because destroying the unique_ptr needs RegionPreview as a complete type, and the
// header just declares it.
MapView::~MapView() = default;

void MapView::OnCreate() {
  MonoSingleton::OnCreate();
  // Another instance stops here, so that it neither subscribes nor takes over ResetView.
  if (Instance != this) return;
  SessionEvents::_onShutdown += {this, [this] {
                                   ResetState();
                                   selection->RestrictTileSelection({});
                                   mapCamera->LiftConstraints();
                                 }};
  MapData::onTilesChanged += {this, &MapView::OnTilesChanged};
  tiles->Shown += {this, [this](const SimpleTileView& view) {
                     QueueOverlays({view.Tile->X, view.Tile->Y});
                   }};
  MapFacts::ResetView = {this, &MapView::ResetState};
  showsLinkedLand_ = MapData::ShowLinkedLand();
}

void MapView::OnEnable() {
  TilePool::Instance->Fill();
  SetFacts(true);
  // An empty cell_ equals no cell, so the next FollowCamera asks for the land and looks again even
  // if the camera stands still.
  Listen(MapData::onViewForgotten, [this] { cell_.reset(); });
  Listen(MapData::onUserTriggeredMapRequest, [this] { ShowWaiting(true); });
  Listen(MapData::onMapRequestRefused, [this] { ShowWaiting(false); });
  Listen(MapData::onMapResponse, [this](const Server::RegionResponse&) { ShowWaiting(false); });
  Listen(PlayerState::_onPlayersUpdated, &MapView::OnPlayersUpdated);
  Listen(PlayerState::_onPlayerMapBoundsUpdated, [this] { cell_.reset(); });  // more land is open
  Listen(GameServer4X::_onMapActivityAlert, &MapView::OnMapActivityAlert);
  Listen(BundleDownload::_onDownloadComplete, &MapView::FlushTiles);  // with new pictures
  const GuiPageParameters parameters = mapMenuPage->Parameters();
  const auto* view = parameters.As<MapViewPageParameters>();
  // Has to come before Look, which sets wasPlaced_: the preview first notes where the camera was,
  // if it was anywhere.
  if (view && view->BookmarkViewMode()) OpenPreview(*view->BookmarkMapRegion);
  cell_.reset();  // there is no flight from where it was
  awaitsCity_ = !view && !wasPlaced_;
  // Coming back keeps the camera where it was instead of following the page's parameters again. A
  // preview is excepted, since it has its own place to look at.
  const bool staysWhereHeWas = mapMenuPage->IsComingBack() && wasPlaced_ && !preview_;
  if (view && !staysWhereHeWas) return Look(*view);
  TintLand();
}

void MapView::OnDisable() {
  SetFacts(false);
  ShowWaiting(false);
  awaitsCity_ = false;
  SetTeleportType({});
  if (preview_) ClosePreview();
}

void MapView::SetFacts(bool isOpen) {
  // Emptied in both cases, so that closing leaves no callback into a disabled map.
  MapFacts::MoveView = {};
  MapFacts::GetTile = {};
  MapFacts::IsWaiting = {};
  MapFacts::CancelTeleportMode = {};
  if (!isOpen) return;
  MapFacts::MoveView = {this, &MapView::MoveTo};
  MapFacts::CancelTeleportMode = {this, &MapView::CancelTeleportMode};
  MapFacts::IsWaiting = {this, &MapView::IsWaiting};
  MapFacts::GetTile = {this, [this](int x, int y) {
                         const Ref<Tile>& tile = Tiles().GetTile(x, y);
                         // A tile has to be loaded, real and in sight. Callers can take null as
                         // not yet shown and ask again, as TileSelection does in each late update.
                         const bool isShown = tile && !tile->IsFake && VisibleArea().Contains(x, y);
                         return isShown ? tile : nullptr;
                       }};
}

/// Forgets where the player looked, and all that was shown.
void MapView::ResetState() {
  // With this, LastKnownLocation gives nothing and the next Look snaps instead of flying.
  wasPlaced_ = false;
  FlushTiles();
}

const TileContainer& MapView::Tiles() const {
  return preview_ ? preview_->Tiles : MapData::MainTileContainer();
}

Grid::Region MapView::Surroundings() const {
  if (preview_) return preview_->Area;
  // Before the first look there is no cell_, so the camera's own cell and reach serve. A cell at
  // 10, 20 with a reach of 5 gives 5 to 15 across and 15 to 25 upwards.
  const IntVector2 cell = cell_.value_or(mapCamera->Cell());
  Grid::Region around(cell.x, cell.y);
  around.Grow(cell_ ? reach_ : mapCamera->Reach());
  return around;
}

Grid::Region MapView::VisibleArea() const {
  // Views stop at the bounds of the map, while the ground is given the uncut Surroundings.
  return preview_ ? preview_->Area : Surroundings().IntersectionWith(Tiles().MapBounds);
}

bool MapView::IsWaiting() const {
  const Grid::Region shown = VisibleArea();
  for (int x = shown.xMin; x <= shown.xMax; ++x) {
    for (int y = shown.yMin; y <= shown.yMax; ++y) {
      const Ref<Tile>& tile = Tiles().GetTile(x, y);
      if (!tile || tile->IsFake) return true;
    }
  }
  return false;
}

std::optional<Vector2> MapView::LastKnownLocation() {
  if (!Instance || !Instance->wasPlaced_) return {};
  return Instance->mapCamera->Cell();
}

void MapView::OnLateUpdate() {
  // The order carries work through within one frame: the camera goes to the city, FollowCamera
  // hands over the area there, building tiles raises Shown, and the overlays queued by that are
  // set up last.
  if (awaitsCity_) LookAtCity();
  FollowCamera();
  ground->Build(kChunksPerFrame);
  tiles->BuildNearest(kViewsPerFrame);
  SetUpPendingOverlays();
}

void MapView::FollowCamera() {
  const IntVector2 cell = mapCamera->Cell();
  const int reach = mapCamera->Reach();
  // Without a player nothing is stored, so the difference is still there in the first frame that
  // has one.
  if ((cell_ == cell && reach_ == reach) || !PlayerState::me) return;
  cell_ = cell;
  reach_ = reach;
  // While the city is awaited, the camera's place means nothing and must not be remembered as one
  // where the player looked.
  wasPlaced_ = !awaitsCity_;
  // A preview brings its own tiles, so the server isn't asked for the land under it.
  if (!preview_) MapData::RequestCurrentMapView(cell.x, cell.y);
  ground->Look(Tiles(), Surroundings());
  tiles->Look(Tiles(), VisibleArea());
}

void MapView::MoveTo(const MapViewPageParameters& view) {
  // The page with all that belongs to it takes the place of the preview.
  if (preview_) return MenuSystem::MoveToPage({s_menu_main_map, view});
  Look(view);
}

void MapView::Look(const MapViewPageParameters& view) {
  const Vector2 place = view.RoundToInt ? Vector2(IntVector2::FromVector2(view.DesiredFocusPoint))
                                        : view.DesiredFocusPoint;
  // Has to be read before the lines below: they set wasPlaced_, and SetTeleportType may empty
  // cell_ by flushing.
  const bool isAtOnce = view.SnapTo || !wasPlaced_ || !cell_;
  isAtOnce ? mapCamera->SnapToCell(place) : mapCamera->MoveToCell(place);
  wasPlaced_ = true;
  awaitsCity_ = false;
  SetTeleportType(view.TeleportType);
  if (view.TeleportType != Teleports()) mapCamera->ForceToFullZoom();
  TintLand();
  const IntVector2 cell = IntVector2::FromVector2(view.DesiredFocusPoint);
  // This just notes the cell. The choice is made once the tile is shown, so the camera may still
  // be flying there.
  if (view.SelectTile) selection->SelectTile(cell.x, cell.y);
}

void MapView::LookAtCity() {
  const Ref<Base>& city = BaseState::Instance->City();
  // awaitsCity_ stays as it is, so OnLateUpdate tries again in the next frame if it was waiting.
  if (!city) return;
  mapCamera->SnapToCell(city->Location);
  awaitsCity_ = false;
}

void MapView::FlushTiles() {
  tiles->Clear();
  ground->RefreshAll();
  pendingOverlays_.clear();
  // Clear has left the views without tiles or an area; an empty cell_ makes FollowCamera hand them
  // over again.
  cell_.reset();
}

void MapView::SetTeleportType(Teleports type) {
  // Look and OnDisable call this whatever the type was; without a change the selection and the
  // built tiles stay.
  if (*MapFacts::InTeleportType == type) return;
  MapFacts::InTeleportType = type;
  // Or coming back to the page would begin it again.
  auto* opened = mapMenuPage->Parameters().As<MapViewPageParameters>();
  if (opened && type == Teleports()) opened->TeleportType = {};
  selection->RemoveSelection();  // from now on a choice means something else
  // Goes back to the saved preference, in case UpdateCapturableTileView showed something else
  // without saving it.
  showsLinkedLand_ = MapData::ShowLinkedLand();
  TintLand();
  FlushTiles();
  MapData::ForgetView();  // the server tells of each tile whether it is a possible place
}

void MapView::CancelTeleportMode(bool moveCameraToCity) {
  if (*MapFacts::InTeleportType == Teleports()) return;
  SetTeleportType({});
  if (moveCameraToCity) LookAtCity();
}

void MapView::UpdateCapturableTileView(bool on, bool savePreference) {
  if (*MapFacts::InTeleportType != Teleports()) return;  // it has its own marks
  showsLinkedLand_ = on;
  TintLand();
  if (savePreference) MapData::SetShowLinkedLand(on);
}

void MapView::ToggleCapturableTileView() { UpdateCapturableTileView(!MapData::ShowLinkedLand()); }

void MapView::TintLand() {
  const bool inTeleportMode = *MapFacts::InTeleportType != Teleports();
  // Darkening serves both purposes, the line just one. With showsLinkedLand_ true while
  // teleporting, the land that can't be taken is still darkened, but the alpha of both lines is 0.
  const bool showsLine = showsLinkedLand_ && !inTeleportMode;
  TilePool::Instance->nonCapturableMaterial.colour =
      showsLinkedLand_ || inTeleportMode ? darkenedColour : Colour();
  ground->linkedLand.colour.a = ground->virtualTargetLand.colour.a = showsLine ? 1 : 0;
}

void MapView::ShowWaiting(bool waits) {
  // The exchange stores the new state and compares the old one, so each BeginSpinner is matched by
  // one EndSpinner: two requests in a row begin it once, and a second answer ends nothing.
  if (std::exchange(waits_, waits) == waits) return;
  waits ? GlobalSpinner::BeginSpinner() : GlobalSpinner::EndSpinner();
}

void MapView::OpenPreview(const Server::MapDataRegion& region) {
  // ClosePreview lifts this with the same list; the two calls have to stay paired.
  OverlaySystem::SuppressPages(kHiddenByPreview);
  if (overlayHandler) overlayHandler->showConditionalIdentifiers = true;
  beforePreview_ = LastKnownLocation();
  preview_ = std::make_unique<RegionPreview>(region);
  cell_.reset();
}

void MapView::ClosePreview() {
  OverlaySystem::UnsuppressPages(kHiddenByPreview);
  if (overlayHandler) overlayHandler->showConditionalIdentifiers = false;
  // The views keep the address of the preview's tiles, so they and the ground are cleared while
  // preview_ still exists.
  FlushTiles();
  ground->Clear();
  preview_.reset();
  // If the camera had no place before the preview, it has none again, and the next Look snaps.
  wasPlaced_ = bool(beforePreview_);
  if (beforePreview_) mapCamera->SnapToCell(*beforePreview_);
}

void MapView::OnTilesChanged(const Grid::Region& region) {
  // News of the live map doesn't concern the kept tiles, and ClosePreview has everything built
  // anew.
  if (preview_) return;
  // The line around land that the player could take runs one step further out.
  Grid::Region lines = region;
  lines.Grow(1);
  ground->Refresh(lines);
  tiles->Refresh(region);
}

/// Those who were unknown when the preview opened.
void MapView::OnPlayersUpdated() {
  if (!preview_) return;
  std::optional<Grid::Region> changed = preview_->Tiles.RefreshPlayerOccupiedTiles();
  if (!changed) return;
  changed->Grow(1);
  ground->Refresh(*changed);
  tiles->Refresh(*changed);
}

void MapView::OnMapActivityAlert(const Server::MapActivityAlert& alert) {
  // Without a location, during a preview, or where no view is built, this is null and the alert is
  // dropped, not kept for later.
  const Handle<SimpleTileView> view =
      alert.location && !preview_ ? tiles->At({alert.location->x, alert.location->y}) : nullptr;
  if (!view || !mapTileMessage) return;
  MapActivityAlertMessage& message = ObjectUtils::SpawnPrefab(*mapTileMessage, GetTransform());
  // The prefab's local position serves as the offset from the tile's view.
  message.GetTransform().SetPosition(view->GetTransform().Position() +
                                     mapTileMessage->GetTransform().LocalPosition());
  message.SetAlertType(alert.type);
}

void MapView::QueueOverlays(IntVector2 cell) {
  // A cell that changes several times before its turn is queued once. Without a handler nothing is
  // queued at all.
  if (SetUpOverlays && !std::ranges::count(pendingOverlays_, cell))
    pendingOverlays_.push_back(cell);
}

void MapView::SetUpPendingOverlays() {
  using enum FeatureSupport::FeatureType;
  int left = FeatureSupport::IsFeatureSupported(HighEndMapView) ? kOverlaysPerFrameOnStrongDevices
                                                                : kOverlaysPerFrame;
  std::size_t done = 0;
  // Tiles without anything to add cost nothing, since false takes 0 from left. With left at 1 and
  // three cells answering false, true, true, the first two are done now and the third waits for
  // the next frame.
  for (; done < pendingOverlays_.size() && left > 0; ++done) {
    // Copied, because a handler that calls QueueOverlays can make the vector move its storage.
    const IntVector2 cell = pendingOverlays_[done];
    const Handle<SimpleTileView> view = tiles->At(cell);
    if (!view) continue;
    Guarded([&] { return "Overlays of tile " + ToText(cell); },
            [&] { left -= SetUpOverlays(*view); });
  }
  // Cells whose view has gone since they were queued are dropped here too; a new view queues its
  // cell again through Shown.
  pendingOverlays_.erase(pendingOverlays_.begin(), pendingOverlays_.begin() + std::ptrdiff_t(done));
}
