#pragma once

#include "views/entities/EntityView.h"

/// The sign above a building of the city: its name, its level and what goes on there. Buildings
/// with business of their own have an AdditionalBuildingInfoView beside it.
class BuildingSimpleView : public EntityView {
 public:
  Bindable<bool> Locked, Obstruction, Attackable, DemolishInProgress;
  Bindable<bool> ShowName;        // while it is selected, or always
  Bindable<bool> ShowBackground;  // wanted by the view beside it

  void RefreshImmediate() override;

  // For the events of a selection.
  void OnSelect();
  void OnDeselect();
  void ShowUpgradeBreakdown();

 protected:
  ViewQueue* Manager() const override;
};

class BuildingSimpleViewManager
    : public ViewManager<BuildingSimpleViewManager, ViewQueue::Group::Buildings> {};
