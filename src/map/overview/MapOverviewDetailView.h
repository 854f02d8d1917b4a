#pragma once

#include "assets/BindableAsset.h"
#include "engine/assets/Sprite.h"
#include "engine/language/DateTime.h"
#include "map/overview/MapOverviewDetailEntry.h"
#include "ui/lists/DynamicListView.h"

/// A place in a list: what is there or on its way, and what the player can do about it.
class MapOverviewDetailView : public ItemView<MapOverviewDetailEntry::Place> {
 public:
  BindableAsset<Sprite> Picture;
  Bindable<std::string> Name;
  Bindable<std::string> Description;  ///< what goes on
  Bindable<Vector2> Location;
  Bindable<int> Number;  ///< also of its mark on the picture
  Bindable<bool> IsNumbered;
  Bindable<Colour> Tint;
  Bindable<int> Level;
  Bindable<bool> HasLevel;

  Bindable<DateTime> EndTime;  ///< of what goes on
  Bindable<bool> IsTimed;
  Bindable<bool> UsesHealthBar;
  Bindable<float> HealthBarFill;  ///< full while it is not known

  Bindable<Ref<::Tile>> TileData;  ///< of the player's land, for a TileView
  Bindable<DateTime> CaptureDate;
  Bindable<bool> HasCaptureDate;

  Bindable<bool> CanView, CanQuickReturn, CanCancel, NetworkBusy;

  void Refresh() override;

  // What buttons do.
  void View();
  void MoveTo();
  /// Shows it on the picture of the map that belongs to the list.
  void SelectItem();
  void QuickReturn();
  void CancelMovement();

 protected:
  void OnEnable() override;

 private:
  void RefreshLiveData();
  void ShowSquad(const Squad& squad);
  void ShowArk(const Base& ark);
  void ShowBase(const Base& base);
  void ShowTile(const Tile& tile);
  void ShowEndTime(std::int64_t time);
  void ShowHealth(int points, int total);
};

/// Land has a template of its own, the first of the special ones.
class MapOverviewDetailListView : public DynamicListView<MapOverviewDetailView> {
 protected:
  Handle<ItemViewBase> GetPrefabForItem(const MapOverviewDetailEntry::Place& place) override;
};
