/*
 * Lets other code reach the map screen without depending on it, through callbacks that are defined
 * here. ViewCoordinates steers the map when it is the open page, and otherwise opens that page
 * with the same parameters.
 */
#include "model/map/MapFacts.h"

#include "enums/GuiPageIdentifier.h"
#include "model/map/Tile.h"
#include "protocol/Map.h"
#include "ui/pages/MenuSystem.h"

Global<Callback<void(const MapViewPageParameters&)>> MapFacts::MoveView;
Global<Callback<Ref<Tile>(int, int)>> MapFacts::GetTile;
Global<Callback<bool()>> MapFacts::IsWaiting;
Global<Callback<Ref<Tile>(const MapFacts::TileTest&, int)>> MapFacts::GetNearestToPlayer;
Global<Callback<Ref<Tile>(const MapFacts::TileTest&, Quests, const Callback<void(bool)>&)>>
    MapFacts::GetNearestForQuest;
Global<Callback<void()>> MapFacts::ReRequestVisibleArea;
Global<Callback<void()>> MapFacts::ResetView;
Global<Bindable<Teleports>> MapFacts::InTeleportType;
Global<Callback<void(bool)>> MapFacts::CancelTeleportMode;

// The focus is the middle in whole numbers, so an xMin of 10 and an xMax of 15 give 12. The region
// is copied, and BookmarkViewMode holds because that copy is set.
MapViewPageParameters MapViewPageParameters::OfSnapshot(const Server::MapDataRegion& region) {
  const IntVector2 centre{(region.xMin + region.xMax) / 2, (region.yMin + region.yMax) / 2};
  return {.DesiredFocusPoint = centre,
          .BookmarkMapRegion = New<const Server::MapDataRegion>(region)};
}

bool MapFacts::IsOpen() {
  return MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_main_map;
}

void MapFacts::ViewCoordinates(const MapViewPageParameters& view, bool flattenStack) {
  // `flattenStack` matters only when the page has to be opened.
  if (IsOpen() && MoveView) {
    MoveView(view);
  } else {
    MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_main_map, view},
                           {.flattenStack = flattenStack});
  }
}
