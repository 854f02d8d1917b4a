/*
 * Takes a choice from the tap to the open panel in two stages. SelectTile notes a wish in wanted_;
 * the late update turns it into selected_ once MapFacts gives the tile. Open then tells the
 * listeners, asks for details, moves the camera, marks the tile and shows a dialog or an overlay.
 * RemoveSelection takes the marks away and tells of the former tile.
 */
#include "map/land/TileSelection.h"

#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/SfxTypes.h"
#include "enums/Teleports.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "map/land/RangeIndicator.h"
#include "model/bases/Base.h"
#include "model/bases/TeleportDialogParameters.h"
#include "model/map/TileContainer.h"
#include "model/map/TileInfoDialogParameters.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Map.h"
#include "ui/gestures/Gestures.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/sound/AudioManager.h"
#include "views/context/ContextUIManager.h"
#include "views/tiles/TileSprites.h"

MEMBERS(TileSelection, marker, markedTiles, tileSelectionScreenOffset)

Global<Event<const Tile&>> TileSelection::_onTileSelected, TileSelection::_onTileDeselected;

namespace {

/// The same for a place to teleport to, on the other side.
constexpr float kOffsetForTeleport = 0.25f;

bool IsMine(const Tile& tile) { return PlayerState::IsMe(tile.PlayerId); }

bool InTeleportMode() { return *MapFacts::InTeleportType != Teleports(); }

/// How many tiles to each side the choice means.
float RangeOf(const Tile& tile) {
  // The player's own catapult takes its range from the settings. A large building reaches 1 tile
  // to each side, which SetRange turns into a frame 3 tiles wide.
  if (tile.BuildingType == Entities::Catapult && IsMine(tile)) {
    return GameDefinitions::GlobalSettingAsFloat(GlobalSettings::CatapultBaseTileRange);
  }
  return tile.IsLargeBuilding ? 1 : 0;
}

}  // namespace

void TileSelection::OnEnable() { Listen(Gestures::Taps, &TileSelection::OnTap); }

void TileSelection::OnDisable() {
  // Otherwise a wish left over from now would be chosen after the next enabling.
  wanted_.reset();
  RemoveSelection();
}

void TileSelection::OnTap(const TouchGesture& tap) {
  const MapView& map = *MapView::Instance;
  if (tap.overInterface || tap.blocker || map.BookmarkPreview()) return;
  const IntVector2 cell = map.mapCamera->CellAt(tap.position);
  // The restriction is checked for taps here; a direct call of SelectTile passes it by.
  if (!only_ || cell == *only_) SelectTile(cell.x, cell.y);
}

void TileSelection::SelectTile(int x, int y) { wanted_ = {x, y}; }

void TileSelection::RestrictTileSelection(std::optional<IntVector2> cell) {
  RemoveSelection();
  only_ = cell;
}

void TileSelection::OnLateUpdate() {
  if (!wanted_) return;
  const TileContainer& tiles = MapView::Instance->Tiles();
  Ref<Tile> tile = MapFacts::GetTile(wanted_->x, wanted_->y);
  // Not in sight yet: the wish stays for the next frame.
  if (!tile) return;
  wanted_.reset();
  // Each cell of a large building stands for its centre. That is read from the container, because
  // MapFacts gives nothing for a centre that lies out of sight.
  if (tile->IsLargeBuilding) tile = tiles.GetTile(tile->LargeBuildingCenter);
  if (tile) Choose(New<Tile>(*tile));
}

void TileSelection::Choose(const Ref<Tile>& tile) {
  // Choosing the same tile again opens nothing anew and tells no listeners of the tile; just the
  // context UI hears of it.
  const bool isSame = selected_ && selected_->Location == tile->Location;
  if (!isSame) {
    RemoveSelection();
    selected_ = tile;
    Open(tile);
  }
  if (selected_) ContextUIManager::Instance->OnSelected(true, marker);
}

/// What opens may end the choice again.
void TileSelection::Open(const Ref<Tile>& chosen) {
  // Taken from the argument and not from selected_, which a listener may empty while this still
  // runs.
  const Tile& tile = *chosen;
  _onTileSelected(tile);
  ContextUIManager::Instance->OnItemSelected();
  AskForDetails();
  MoveBesidePanel(tile);
  Mark(tile);
  if (InTeleportMode()) {
    DialogSystem::ShowPage(
        {GuiPageIdentifier::s_dialog_teleport, TeleportDialogParameters{chosen}});
  } else {
    OverlaySystem::ShowPage(
        {GuiPageIdentifier::s_overlay_map_tile_info, TileInfoDialogParameters{chosen}});
  }
  if (const auto sound = TileSprites::GetSfx(tile, SfxTypes::TileSelected)) {
    AudioManager::PlayFX(*sound);
  }
}

void TileSelection::AskForDetails() {
  if (!selected_) return;
  // If the connection is lost, this runs again for whatever is selected by then, or not at all if
  // nothing is.
  GameServer4X::Send(
      Server::RequestDetailedTileInfo{.location = Server::Coord{selected_->X, selected_->Y}},
      IfCutOff({this, &TileSelection::AskForDetails}));
}

void TileSelection::MoveBesidePanel(const Tile& tile) {
  const MapCamera& camera = *MapView::Instance->mapCamera;
  // The distance from the middle of the screen to where the tile shall stand, as part of the
  // width. An offset of 0.3 gives 0.2, so the tile comes to stand at 0.7; teleporting gives -0.25,
  // which puts it at 0.25.
  const float part =
      InTeleportMode() ? kOffsetForTeleport - 0.5f : 0.5f - tileSelectionScreenOffset;
  const Vector3 aside =
      camera.Camera->ViewportToWorld({part, 0, 0}) - camera.Camera->ViewportToWorld({0, 0, 0});
  MapView::Instance->mapCamera->MoveTo(Grid::GridReferenceToPosition(tile.X, tile.Y) - aside);
}

void TileSelection::Mark(const Tile& tile) {
  marker->GetTransform().SetPosition(Grid::GridReferenceToPosition(tile.X, tile.Y));
  marker->SetActive(true);  // it hops
  markedTiles->SetRange(RangeOf(tile));
  const bool seesFar = IsMine(tile) && Base::CanShowRangeIndicator(tile.BuildingType);
  const int range =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::FrontierBaseRuinSearchRadius);
  Ground& ground = *MapView::Instance->ground;
  ground.ShowRange({tile.X, tile.Y}, seesFar ? range : 0);
  ground.PulseOwnBorder(IsMine(tile));
}

void TileSelection::RemoveSelection() {
  if (!selected_) return;
  marker->SetActive(false);
  ContextUIManager::Instance->OnSelected(false, marker);
  MapView::Instance->ground->PulseOwnBorder(false);
  MapView::Instance->ground->ShowRange({}, 0);
  // Emptied before the listeners hear of it, so that they find nothing selected and a
  // RemoveSelection from one of them returns at once.
  const Ref<Tile> former = std::exchange(selected_, {});
  _onTileDeselected(*former);
}
