#pragma once

#include "map/overview/MapOverviewDetailEntry.h"
#include "ui/lists/DynamicListView.h"

/// A place in a list, to which a tap leads.
class MapOverviewDetailView : public ItemView<Ref<const MapOverviewDetailEntry>> {
 public:
  Bindable<Handle<Sprite>> Picture;
  Bindable<std::string> Name;
  Bindable<std::string> Description;  ///< what an ark does
  Bindable<Vector2> Location;

  void Refresh() override;
  void MoveTo();
};
