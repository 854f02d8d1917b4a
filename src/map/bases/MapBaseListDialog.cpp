/*
 * Fills a list of what can stand on one tile and sends the player's choice to the server. The
 * dialog holds a copy of the tile; a new copy, an update of the bases or a change of an order
 * makes ShowChoices build the list again. Each row then asks the dialog about land, room and
 * construction in its own Refresh, so the dialog must have its tile before rows are refreshed.
 * Choosing goes the other way: a row calls DeployArk or BuildBase, which act on the dialog's tile.
 */
#include "map/bases/MapBaseListDialog.h"

#include "core/TimeUtils.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/EntityPlacementTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "enums/TileStates.h"
#include "model/bases/ArkInfoDialogParameters.h"
#include "model/bases/ArkMapState.h"
#include "model/bases/BaseState.h"
#include "model/map/MapData.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "protocol/Bases.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(MapBaseChoiceView, CanChoose, HasObstacle, Obstacle, RedeployTime, IsResting, Choose,
        CanBeBuilt, IsBeingBuilt, BuiltAt, ShowDetails)
MEMBERS(MapBaseListView)
MEMBERS(MapBaseListDialog, choices, TargetTile, Requesting)

namespace {

const Handle<MapBaseListDialog> DialogOf(const Component& view) {
  return view.Object().GetInParents<MapBaseListDialog>();
}

bool IsAllysLand(const Tile& tile) {
  using enum TileStates;
  return tile.OccupiedBy == AlliedPlayerMatch || tile.OccupiedBy == AlliedPlayerNoMatch ||
         tile.OccupiedBy == FreeAllyWhenVassal;
}

// Wraps a kind in a new base of level 1, so that kinds and the player's arks can share one type of
// row.
Ref<Base> Planned(const Ref<EntityDefinition>& kind) {
  const Ref<Base> base = New<Base>(kind);
  base->UpgradeLevel = 1;
  return base;
}

bool IsBuildable(const EntityDefinition& kind) {
  return kind.category == EntityCategories::Map && kind.maxInstances > 0 &&
         kind.placement == EntityPlacementTypes::MapBuildable;
}

// Arks are left out, since BuildBase takes a hit here as a sign that its order was carried out.
bool HasBaseAt(Vector2 place) {
  const auto stands = [=](const Base& base) { return !base.IsArk() && base.Location == place; };
  return !BaseState::Instance->GetBases(stands).empty();
}

// The key is made of the tile's coordinates: X 12 and Y 7 give "12 7". ShowChoices and BuildBase
// must use the same key, or Requesting would miss the order that was sent.
PlayerOrder BuildingAt(const Tile& tile) {
  return PlayerOrder::Of<Server::RequestBuildBase>(Format("{0} {1}", tile.X, tile.Y));
}

}  // namespace

void MapBaseChoiceView::Refresh() {
  BaseView::Refresh();
  if (!Item()) return;
  RedeployTime = Item()->RedeployTime();
  IsResting = RedeployTime > ServerTime::CurrentTime();
  const Handle<MapBaseListDialog> dialog = DialogOf(*this);
  IsBeingBuilt = bool(dialog->KindUnderConstruction());
  CanBeBuilt = !IsArk && !IsBeingBuilt;
  BuiltAt = TimeUtils::FromUnixTime(dialog->TargetTile.Value()->BuildingTimeEnd);
  // A tile with a construction on it shows that instead of an obstacle; CanChoose tests
  // IsBeingBuilt for itself and stays false.
  const Strings obstacle = IsBeingBuilt ? Strings::NONE : FindObstacle();
  HasObstacle = obstacle != Strings::NONE;
  Obstacle = HasObstacle ? StringTable::GetString(obstacle) : "";
  CanChoose = !HasObstacle && !IsBeingBuilt && !dialog->Requesting && !NetworkBusy;
}

/// An ark has rested.
void MapBaseChoiceView::OnUpdate() {
  // The exact complement of the test in Refresh, so one refresh ends the rest and this doesn't
  // fire again on the next update.
  if (IsResting && RedeployTime <= ServerTime::CurrentTime()) Refresh();
}

// The first obstacle found is the one the player reads, so the order of the tests matters. With 3
// of 3 bases on a free tile of his own he reads MAP_BASE_ENOUGH, even if his reign is too low as
// well.
Strings MapBaseChoiceView::FindObstacle() const {
  const MapBaseListDialog& dialog = *DialogOf(*this);
  if (!dialog.IsLandFor(Type)) return Strings::MAP_BASE_OTHERS_LAND;
  if (IsArk) {
    if (!dialog.ValidTarget()) return Strings::MAP_BASE_NO_ROOM;
    return CanDeploy ? Strings::NONE : Strings::MAP_ARK_NOT_READY;
  }
  if (!dialog.HasRoom()) return Strings::MAP_BASE_NO_ROOM;
  if (CurrentCount >= MaxCount) return Strings::MAP_BASE_ENOUGH;
  return PlayerState::HasReignFor(AdditionalReignCost) ? Strings::NONE : Strings::MAP_BASE_REIGN;
}

void MapBaseChoiceView::Choose() {
  if (!Item() || !CanChoose) return;
  const Handle<MapBaseListDialog> dialog = DialogOf(*this);
  IsArk ? dialog->DeployArk(*Item()) : dialog->BuildBase(Type);
}

void MapBaseChoiceView::ShowDetails() {
  if (!IsArk) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_ark_info, ArkInfoDialogParameters{Item()}});
}

void MapBaseListDialog::OnEnable() {
  ListenWhileOpen(MapData::onTilesChanged, &MapBaseListDialog::OnTilesChanged);
  ListenWhileOpen(BaseState::_onUpdateBaseStates, &MapBaseListDialog::ShowChoices);
  Listen(TargetTile, &MapBaseListDialog::ShowChoices);
  ListenWhileOpen(PlayerOrder::Changed, &MapBaseListDialog::ShowChoices);
}

void MapBaseListDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<MapBaseListDialogParameters>();
  if (!opened || !opened->tileData || !PlayerState::me) return;
  // Set before the tile, because assigning the tile can already build the list, and FindChoices
  // reads this flag.
  viableMonumentTarget_ = opened->viableMonumentTarget;
  TargetTile = opened->tileData;
  ShowChoices();
}

void MapBaseListDialog::OnReturn(const GuiPageParameters&) {
  FollowTile();
  ShowChoices();
}

void MapBaseListDialog::ShowChoices() {
  if (!*TargetTile) return;
  // Must be known before the rows are refreshed, since CanChoose depends on it.
  Requesting = BuildingAt(**TargetTile).IsOpen();
  choices->SetItems(FindChoices());
  // Rows show the dialog's state as well as their item, so they are refreshed even where the items
  // are the same.
  choices->RefreshAllViews();
}

/// What is being built there; else the player's arks, then what he can build. Allies let him build
/// nothing but a monument.
std::vector<Ref<Base>> MapBaseListDialog::FindChoices() const {
  if (const Ref<EntityDefinition> kind = KindUnderConstruction()) return {Planned(kind)};
  std::vector<Ref<EntityDefinition>> kinds;
  for (const auto& [type, kind] : GameDefinitions::Entities) {
    const bool isMonument = type == Entities::Monument;
    // Land of a stranger is not ruled out here: the kinds are still listed, and FindObstacle then
    // gives MAP_BASE_OTHERS_LAND as the reason.
    const bool isOffered = isMonument ? viableMonumentTarget_ : !IsAllysLand(**TargetTile);
    if (isOffered && IsBuildable(*kind)) kinds.push_back(kind);
  }
  StableSort(kinds, [](const auto& a, const auto& b) { return a->sortOrder < b->sortOrder; });

  std::vector<Ref<Base>> found =
      BaseState::Instance->GetBases([](const Base& base) { return base.IsArk(); });
  StableSort(found, &BaseState::CreationDateSort);
  for (const Ref<EntityDefinition>& kind : kinds) found.push_back(Planned(kind));
  return found;
}

bool MapBaseListDialog::IsLandFor(Entities type) const {
  const Tile& tile = **TargetTile;
  return PlayerState::IsMe(tile.PlayerId) || (type == Entities::Monument && IsAllysLand(tile));
}

bool MapBaseListDialog::ValidTarget() const {
  const Tile& tile = **TargetTile;
  return PlayerState::IsMe(tile.PlayerId) && Base::IsValidArkDestination(tile.BuildingType);
}

bool MapBaseListDialog::HasRoom() const {
  const Tile& tile = **TargetTile;
  return tile.BuildingType == Entities::None && !tile.IsBeingReleased;
}

Ref<EntityDefinition> MapBaseListDialog::KindUnderConstruction() const {
  const Ref<Base> base = TargetTile.Value()->GetDetailedBaseData();
  // A base on the tile is not enough: with a scaffoldingType of None it counts as finished.
  return base && base->scaffoldingType != Entities::None ? base->Definition : nullptr;
}

void MapBaseListDialog::BuildBase(Entities type) {
  const Tile& tile = **TargetTile;
  // The place is captured by value and the check has no owner, so the answer can still be judged
  // after the dialog has closed or turned to another tile.
  GameServer4X::Send(
      Server::RequestBuildBase{.position = Server::Coord{tile.X, tile.Y}, .baseType = type},
      BuildingAt(tile).UntilAnswered(RefusalMessage::Unless(
          {kNoOwner, [place = tile.Location] { return HasBaseAt(place); }})));
}

void MapBaseListDialog::DeployArk(Base& ark) {
  // Tested again, as the row's CanChoose dates from its last refresh.
  if (!ValidTarget()) return;
  ArkMapState::Instance->RequestDeployArk(
      ark, TargetTile.Value()->Location,
      {kNoOwner,
       [] { DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_map_base_list); }});
}

void MapBaseListDialog::OnTilesChanged(const Grid::Region& region) {
  const Ref<Tile>& target = TargetTile;
  if (target && region.Contains(target->X, target->Y)) FollowTile();
}

void MapBaseListDialog::FollowTile() {
  const Ref<Tile>& target = TargetTile;
  const Ref<Tile> now =
      target ? MapData::MainTileContainer().GetTile(target->X, target->Y) : nullptr;
  // Where the map has no valid record, the last known copy stays. Assigning a new one reaches
  // ShowChoices through the listener from OnEnable.
  if (now && now->Valid) TargetTile = New<Tile>(*now);
}
