/*
 * Fills a row of the overview's lists from its entry and carries out the row's buttons. Refresh
 * sets what stays the same for an entry, such as name, picture and number, and then calls
 * RefreshLiveData, which a task repeats every second for place, state, times and health. The
 * latter clears the shared values first and then lets one method for the kind of entry set those
 * that apply. The buttons act on the same entry, and two of them heed the flags from the last such
 * pass.
 */
#include "map/overview/MapOverviewDetailView.h"

#include "core/CoroutineUtils.h"
#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/content/Assets.h"
#include "enums/ArkStates.h"
#include "enums/Commanders.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/SquadStates.h"
#include "enums/Terrains.h"
#include "map/bases/ArkView.h"
#include "map/overview/PlaceChooser.h"
#include "model/bases/ArkInfoDialogParameters.h"
#include "model/bases/ArkMapState.h"
#include "model/bases/Base.h"
#include "model/map/MapData.h"
#include "model/map/MapFacts.h"
#include "protocol/Map.h"
#include "texts/StringTable.h"
#include "ui/formatting/TextFormatting.h"
#include "ui/pages/DialogSystem.h"
#include "views/bases/LocalisationUtils.h"
#include "views/squads/SquadView.h"
#include "views/tiles/TileSprites.h"

MEMBERS(MapOverviewDetailView, Picture, Name, Description, Location, Number, IsNumbered, Tint,
        Level, HasLevel, EndTime, IsTimed, UsesHealthBar, HealthBarFill, TileData, CaptureDate,
        HasCaptureDate, CanView, CanQuickReturn, CanCancel, NetworkBusy, View, MoveTo, SelectItem,
        QuickReturn, CancelMovement)
MEMBERS(MapOverviewDetailListView)

using enum GuiPageIdentifier;
using Place = MapOverviewDetailEntry::Place;
using EntryType = MapOverviewDetailEntry::EntryType;

namespace {

const Server::Task* TaskOf(const OptionalRecord<Server::Task>& task) {
  // The pointer is valid only as long as the record it was taken from, so it is used at once and
  // not kept.
  return task ? &*task : nullptr;
}

Handle<Sprite> PictureOf(const MapOverviewDetailEntry& place) {
  // The order matters: a tile decides before a base, and an entry with neither gets the ark's
  // picture.
  if (place.Type == EntryType::Bookmark) return Assets::Find<Sprite>("icons/bookmark");
  if (place.TileData) return TileSprites::GetSimpleIcon(*place.TileData);
  if (!place.BaseData) return TileSprites::GetSimpleTileIcon(Entities::Ark, 1, Terrains::None, 1);
  const Base& base = *place.BaseData;
  const bool isFinished = base.scaffoldingType == Entities::None;
  // While it is being built the picture is that of the building to come. Its level may still be 0
  // then, and is raised to 1 for the icon.
  return TileSprites::GetSimpleTileIcon(isFinished ? base.Type : base.scaffoldingType,
                                        std::max(base.UpgradeLevel, 1), Terrains::None, 1);
}

}  // namespace

Handle<ItemViewBase> MapOverviewDetailListView::GetPrefabForItem(const Place& place) {
  const bool isLand = place && place->Type == EntryType::Tile;
  // Without a special template, or for a null entry, the usual one is taken.
  return isLand && !specialisedViewPrefabs.empty() ? specialisedViewPrefabs.front() : ViewPrefab;
}

void MapOverviewDetailView::OnEnable() {
  ItemView::OnEnable();
  // Squads and arks move on and tasks end without the entry itself changing, so the row has to
  // look again by itself.
  StartTask(Every(1, [this] { RefreshLiveData(); }));
}

void MapOverviewDetailView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  const MapOverviewDetailEntry& place = *Item();
  Name = place.Name;
  // The index counts from 0 and the player from 1.
  Number = place.Index + 1;
  // The same kinds are left out here as when the dialog hands out numbers; the two must agree, or
  // a row shows a number that no mark has.
  IsNumbered = place.Type != EntryType::Tile && !(place.BaseData && place.BaseData->IsCity());
  Tint = place.Tint();
  Level = place.Level();
  // Reads the level just set, so it has to come after it.
  HasLevel = Level > 0;
  TileData = place.Type == EntryType::Tile ? place.TileData : nullptr;
  CanView = place.IsMoveable();
  if (place.SquadData) {
    const Ref<CommanderDefinition>& leader =
        GameDefinitions::Commanders[place.SquadData->SquadCommander()];
    Picture.SetCRC(leader ? leader->Images[ImageTypes::Thumb] : 0, CRCUtils::DefaultSprite);
  } else {
    Picture = PictureOf(place);
  }
  RefreshLiveData();
}

void MapOverviewDetailView::RefreshLiveData() {
  if (!Item()) return;
  const MapOverviewDetailEntry& place = *Item();
  // The state texts of squads and arks are made with this location, so it is set before them.
  Location = place.LiveLocation();
  Description = "";
  // The methods below set only what concerns their kind. Without this a row would keep the health
  // bar or buttons of its last state.
  UsesHealthBar = CanQuickReturn = CanCancel = NetworkBusy = false;
  ShowEndTime(0);
  // Entries of squads come first, as they have neither base nor tile; the monument and a city's
  // mark match no case and keep an empty description.
  if (place.SquadData) {
    ShowSquad(*place.SquadData);
  } else if (place.Type == EntryType::Ark) {
    ShowArk(*place.BaseData);
  } else if (place.Type == EntryType::Base) {
    ShowBase(*place.BaseData);
  } else if (place.TileData) {
    ShowTile(*place.TileData);
  } else if (place.Type == EntryType::Bookmark) {
    Description = TextFormatting::FormatLocation(place.Location);
  }
}

void MapOverviewDetailView::ShowEndTime(std::int64_t time) {
  // A time of 0 means that nothing is running, and hides the countdown.
  IsTimed = time > 0;
  EndTime = TimeUtils::FromUnixTime(time);
}

void MapOverviewDetailView::ShowSquad(const Squad& squad) {
  const Server::Task* task = TaskOf(squad.CurrentTask);
  Description = LocalisationUtils::LocaliseSquadState(squad.State, Location, task).ToString();
  CanQuickReturn = squad.State == SquadStates::Returning;
  CanCancel = squad.CanCancel();
  NetworkBusy = squad.NetworkBusy;
  // A squad that stands still may have a task too, but its end is not shown.
  ShowEndTime(squad.IsOnItsWay() ? task->endTime : 0);
}

void MapOverviewDetailView::ShowArk(const Base& ark) {
  const Server::Task* task = TaskOf(ark.Task);
  Description = LocalisationUtils::LocaliseArkState(ark.ArkState(), Location, task).ToString();
  // An ark needs a running task as well, since there is no way to shorten without one.
  CanQuickReturn = task && ark.arkState == ArkStates::Returning;
  CanCancel = ark.CanCancel();
  NetworkBusy = ark.NetworkBusy;
  ShowEndTime(task ? task->endTime : 0);
}

void MapOverviewDetailView::ShowBase(const Base& base) {
  const Ref<Tile>& tile = MapData::MainTileContainer().GetTile(base.Location);
  // Building goes before demolition, and health is shown only when neither is under way.
  if (base.scaffoldingType != Entities::None) {
    Description = StringTable::GetString(Strings::BASE_UNDER_CONSTRUCTION);
    ShowEndTime(base.Task ? base.Task->endTime : 0);
  } else if (tile && tile->IsDemolishingBuilding) {
    Description = StringTable::GetString(Strings::CITY_DEMOLISHING);
    ShowEndTime(tile->BuildingTimeEnd);
  } else if (tile && tile->Valid) {
    const Tile::HitPoints points = tile->GenerateFieldHP();
    ShowHealth(points.now, points.total);
  }
}

void MapOverviewDetailView::ShowTile(const Tile& tile) {
  // Land without a capture date takes the end of its capture instead; if both are 0 the date is
  // hidden.
  const std::int64_t captured = tile.CaptureDate == 0 ? tile.CaptureTimeEnd : tile.CaptureDate;
  CaptureDate = TimeUtils::FromUnixTime(captured);
  HasCaptureDate = captured > 0;
  ShowEndTime(tile.TileBase ? tile.TileBase->despawnTime : 0);
  if (Base::UseBaseHitPoints(tile.BuildingType, tile.BuildingSubType)) {
    // The tile holds no hit points of such a building, so a passing base made from it works them
    // out.
    const Base base(tile);
    ShowHealth(FloorToInt(base.GetEstimatedHitpoints()), base.GetMaxHitpoints());
  } else if (Item()->Type == EntryType::Tile) {
    const Tile::HitPoints points = tile.GenerateFieldHP();
    ShowHealth(points.now, points.total);
  }
}

/// Only while some are missing.
void MapOverviewDetailView::ShowHealth(int points, int total) {
  // 30 of 40 fill the bar to 0.75, while 40 of 40 give 1 and hide it. Negative points or a total
  // of 0 count as unknown, which also avoids dividing by 0.
  const bool isKnown = points >= 0 && total > 0;
  HealthBarFill = isKnown ? float(points) / float(total) : 1;
  UsesHealthBar = HealthBarFill < 1;
}

void MapOverviewDetailView::View() {
  if (!Item()) return;
  if (Item()->SquadData) return Squad::ShowSquadOverview(Item()->SquadData);
  if (Item()->Type != EntryType::Ark) return;
  DialogSystem::ShowPage({s_dialog_ark_info, ArkInfoDialogParameters{Item()->BaseData}});
}

void MapOverviewDetailView::MoveTo() {
  if (!Item()) return;
  const MapOverviewDetailEntry& place = *Item();
  // What moves would have left the tile by the time the map gets there, so only the place is
  // looked at and no tile chosen.
  const bool isMoving = place.SquadData || (place.BaseData && place.BaseData->IsMoving());
  const Teleports teleport = *MapFacts::InTeleportType;  // its place is not chosen by this
  MapFacts::ViewCoordinates({.DesiredFocusPoint = place.LiveLocation(),
                             .SelectTile = !isMoving && teleport == Teleports(),
                             .TeleportType = teleport});
  DialogSystem::CloseCurrentPage(s_dialog_map_overview);
}

void MapOverviewDetailView::SelectItem() {
  // A list outside a place chooser has no picture to show it on, and the press does nothing.
  const Handle<PlaceChooser> chooser = Object().GetInParents<PlaceChooser>();
  if (Item() && chooser) chooser->GoTo(Item()->LiveLocation());
}

void MapOverviewDetailView::QuickReturn() {
  // The flag may be up to a second old.
  if (!Item() || !CanQuickReturn) return;
  Item()->SquadData ? SquadView::ReturnAtOnce(*Item()->SquadData)
                    : ArkView::ReturnAtOnce(*Item()->BaseData);
}

void MapOverviewDetailView::CancelMovement() {
  if (!Item() || !CanCancel) return;
  // The row of a squad follows at the next second, whereas that of an ark is refreshed at once
  // below.
  if (Item()->SquadData) return Item()->SquadData->CancelDeployment();
  ArkMapState::Instance->RequestCancelDeployment(*Item()->BaseData);
  RefreshLiveData();
}
