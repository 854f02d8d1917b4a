#pragma once

#include "engine/language/DateTime.h"
#include "protocol/Map.h"
#include "ui/lists/DynamicListView.h"

/// A squad that stands on a tile or marches there.
class TileSquadView : public ItemView<Server::DetailedTileSquad> {
 public:
  Bindable<std::string> FromLocation, ToLocation;
  Bindable<std::string> PlayerName, AllianceName;  ///< the owner's
  Bindable<DateTime> ArrivalTime;
  Bindable<bool> IsUnderWay;
  Bindable<bool> Allied;

  void Refresh() override;

  // What buttons do.
  void FocusOnFromTile();
  void FocusOnToTile();
  void GoToPlayerProfile();

 protected:
  void OnEnable() override;
};

class TileSquadListView : public DynamicListView<TileSquadView> {};
