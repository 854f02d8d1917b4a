#include "map/overview/MapOverviewDetailView.h"

#include "engine/assets/Sprite.h"
#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "enums/Terrains.h"
#include "model/bases/Base.h"
#include "model/map/MapFacts.h"
#include "model/map/Tile.h"
#include "views/bases/LocalisationUtils.h"
#include "views/tiles/TileSprites.h"

MEMBERS(MapOverviewDetailView, Picture, Name, Description, Location, MoveTo)
LIST(MapOverviewDetailListView, MapOverviewDetailView)

namespace {

Handle<Sprite> PictureOf(const MapOverviewDetailEntry& place) {
  if (!place.TileData && !place.BaseData) {
    return TileSprites::GetSimpleTileIcon(Entities::Ark, 1, Terrains::None, 1);
  }
  const Ref<Base>& base = place.BaseData ? place.BaseData : New<Base>(*place.TileData);
  const bool isFinished = base->scaffoldingType == Entities::None;
  return TileSprites::GetSimpleTileIcon(isFinished ? base->Type : base->scaffoldingType,
                                        std::max(base->UpgradeLevel, 1), Terrains::None, 1);
}

}  // namespace

void MapOverviewDetailView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  const MapOverviewDetailEntry& place = *Item();
  Name = place.Name;
  Location = place.LiveLocation();
  Description = "";
  if (place.Type == MapOverviewDetailEntry::EntryType::Ark) {
    const Base& ark = *place.BaseData;
    const Server::Task* task = ark.Task ? &*ark.Task : nullptr;
    Description = LocalisationUtils::LocaliseArkState(ark.ArkState(), Location, task).ToString();
  }
  Picture = PictureOf(place);
}

void MapOverviewDetailView::MoveTo() {
  if (!Item()) return;
  const Ref<Base>& base = Item()->BaseData;
  MapFacts::ViewCoordinates(
      {.DesiredFocusPoint = Item()->LiveLocation(), .SelectTile = !base || !base->IsMoving()});
}
