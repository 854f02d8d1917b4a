/*
 * Shows places as marks on a picture of a region, placed through RegionPicture::PlaceOf. A new
 * list or a new region sets the items again, and a repeating task moves the marks of places that
 * travel. A pressed mark hands its location to the PlaceChooser above it.
 */
#include "map/overview/MapOverviewMarkers.h"

#include "core/CoroutineUtils.h"
#include "map/overview/PlaceChooser.h"
#include "map/overview/RegionPicture.h"

MEMBERS(MapOverviewMarker, IsCity, Number, Tint, OutOfBounds, CentreOnLocation)
MEMBERS(MapOverviewMarkers, selection, SelectedLocation, Region, Places)

using Place = MapOverviewDetailEntry::Place;

namespace {

bool Holds(const Grid::Region& region, Vector2 location) {
  // A location between cells belongs to the nearest one: 12.7 counts as cell 13.
  const IntVector2 cell{RoundToInt(location.x), RoundToInt(location.y)};
  return region.Contains(cell.x, cell.y);
}

}  // namespace

void MapOverviewMarker::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  IsCity = Item()->Type == MapOverviewDetailEntry::EntryType::City;
  // Indices count from 0, but the player reads numbers from 1.
  Number = Item()->Index + 1;
  Tint = Item()->Tint();
}

void MapOverviewMarker::CentreOnLocation() {
  const Handle<PlaceChooser> chooser = Object().GetInParents<PlaceChooser>();
  if (Item() && chooser) chooser->GoTo(Item()->LiveLocation(), true);
}

void MapOverviewMarkers::OnEnable() {
  DynamicListView::OnEnable();
  Listen(std::tie(SelectedLocation, Region), &MapOverviewMarkers::ShowSelection);
  // The region matters here too, since IncludeItem drops objectives outside of it.
  Listen(std::tie(Places, Region), [this] { SetItems(Places); });
  StartTask(Every(1, [this] { FollowMoving(); }));
}

bool MapOverviewMarkers::IncludeItem(const Place& place) {
  return place->Type != MapOverviewDetailEntry::EntryType::Objective ||
         Holds(Region, place->Location);
}

void MapOverviewMarkers::ProcessView(MapOverviewMarker& marker, int) {
  if (!marker.Item()) return;
  const Vector2 location = marker.Item()->LiveLocation();
  marker.OutOfBounds = !Holds(Region, location);
  MoveTo(RectTransform::Of(marker), location);
}

void MapOverviewMarkers::ShowSelection() {
  if (selection) MoveTo(*selection, SelectedLocation);
}

void MapOverviewMarkers::MoveTo(RectTransform& mark, Vector2 cell) const {
  // Both anchors meet in one point, given in parts of the picture's size, so the mark stays on its
  // cell at whatever size the picture has.
  mark.anchorMin = mark.anchorMax = RegionPicture::PlaceOf(cell, Region);
}

void MapOverviewMarkers::FollowMoving() {
  for (MapOverviewMarker& marker : Views()) {
    if (marker.Item() && marker.Item()->IsMoveable()) ProcessView(marker, 0);
  }
}
