#pragma once

#include "model/bases/Base.h"
#include "model/map/Tile.h"
#include "views/ReportView.h"

class Sprite;

/// A report about a base on the world map: its place as it is now.
class BaseReportView : public ReportView {
 public:
  Bindable<Vector2> Location;
  Bindable<Ref<Tile>> MapTile;
  Bindable<Ref<::Base>> Base;  // what stands there
  Bindable<Handle<Sprite>> Picture;
  Bindable<bool> RequestingTile;

  /// A list of all kinds of reports shows these by it.
  const std::type_info& ItemType() const override;
  void Refresh() override;
  /// Shows the place on the map.
  void View();

 protected:
  void OnEnable() override;

 private:
  void ShowTile();
  void ShowName(const Ref<Tile>& tile);
};
