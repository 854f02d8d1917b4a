#pragma once

#include "model/map/Grid.h"
#include "ui/pages/GuiPageContent.h"
#include "views/bases/BaseView.h"

/// For s_dialog_map_base_list.
struct MapBaseListDialogParameters {
  Ref<Tile> tileData;  ///< a copy, since the map uses its records again
  bool viableMonumentTarget = false;
  bool operator==(const MapBaseListDialogParameters&) const = default;
};

/// What could stand on a tile: an ark of the player, or a kind of base that he can build there, or
/// is building.
class MapBaseChoiceView : public BaseView {
 public:
  Bindable<bool> CanChoose, HasObstacle;
  Bindable<std::string> Obstacle;  ///< why he can't
  Bindable<DateTime> RedeployTime;
  Bindable<bool> IsResting;  ///< an ark, until then
  Bindable<bool> CanBeBuilt, IsBeingBuilt;
  Bindable<DateTime> BuiltAt;

  void Refresh() override;

  // What buttons do.
  void Choose();
  void ShowDetails();

 protected:
  void OnUpdate() override;

 private:
  Strings FindObstacle() const;
};

class MapBaseListView : public DynamicListView<MapBaseChoiceView> {};

/// Lets the player choose what shall stand on a tile of his, and shows it while it is being built.
class MapBaseListDialog : public GuiPageContent {
 public:
  Handle<MapBaseListView> choices;

  Bindable<Ref<Tile>> TargetTile;  ///< as it is now; a copy
  Bindable<bool> Requesting;       ///< to build there

  /// It is the player's, or for a monument his allies'.
  bool IsLandFor(Entities type) const;
  /// An ark may come there.
  bool ValidTarget() const;
  bool HasRoom() const;
  /// Empty while nothing is being built there.
  Ref<EntityDefinition> KindUnderConstruction() const;
  void BuildBase(Entities type);
  void DeployArk(Base& ark);

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override;

 private:
  void ShowChoices();
  std::vector<Ref<Base>> FindChoices() const;
  void OnTilesChanged(const Grid::Region& region);
  void FollowTile();

  bool viableMonumentTarget_ = false;
};
