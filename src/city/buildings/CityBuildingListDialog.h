#pragma once

#include "city/buildings/BuildingPreview.h"
#include "city/buildings/BuildingView.h"
#include "ui/pages/GuiPageContent.h"

class ScrollRectSnap;

/// One of the buildings that the player can choose from.
class BuildingOfferView : public BuildingView {
 public:
  Bindable<bool> IsChosen;

  /// For a touch: the list moves there.
  void Choose();
};

class BuildingOfferListView : public DynamicListView<BuildingOfferView> {};

/// What can be built in a slot of the city. The one on which the list rests is seen there, and its
/// requirements are the next step.
class CityBuildingListDialog : public GuiPageContent {
 public:
  Handle<BuildingOfferListView> buildings;
  Handle<ScrollRectSnap> snap;  ///< each building is one of its pages

  Bindable<Ref<Entity>> currentBuilding;
  Bindable<bool> HasEnough;  // the city has as many of it as it may
  Bindable<bool> CanSelect;

  /// For a button.
  void SelectBuilding();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  void PopulateList(Entities selection);
  void OnPageChanged(int page);
  void CountBuildings();

  CityTiles slot_{};
  bool wasSelected_ = false;
  BuildingPreview preview_;
};
