#pragma once

#include "map/overview/MapOverviewDetailEntry.h"
#include "model/map/Grid.h"
#include "ui/lists/DynamicListView.h"

/// A place on a picture of the map. Pressed, it is looked at from near.
class MapOverviewMarker : public ItemView<MapOverviewDetailEntry::Place> {
 public:
  Bindable<bool> IsCity;
  Bindable<int> Number;
  Bindable<Colour> Tint;
  Bindable<bool> OutOfBounds;  ///< of the region: it only tells the direction

  void Refresh() override;
  void CentreOnLocation();
};

/// The places on a picture of a region, each at its own. Those that are on their way move.
class MapOverviewMarkers : public DynamicListView<MapOverviewMarker> {
 public:
  Handle<RectTransform> selection;  ///< marks the place that the player has chosen
  Bindable<Vector2> SelectedLocation;
  Bindable<Grid::Region> Region;
  Bindable<std::vector<MapOverviewDetailEntry::Place>> Places;

 protected:
  void OnEnable() override;
  /// At the edge only what the player may want to find again: there are too many objectives.
  bool IncludeItem(const MapOverviewDetailEntry::Place& place) override;
  void ProcessView(MapOverviewMarker& marker, int) override;

 private:
  void ShowSelection();
  void MoveTo(RectTransform& mark, Vector2 cell) const;
  void FollowMoving();
};
