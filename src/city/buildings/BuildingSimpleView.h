#pragma once

#include "views/entities/EntityView.h"

/// The sign above a building of the city: its level, and what goes on there. Its name is in the
/// menu that opens around it, but for those that always show it.
class BuildingSimpleView : public EntityView {
 public:
  Bindable<bool> ShowName, ShowLevel;
  Bindable<bool> DemolishInProgress;

  void RefreshImmediate() override;

 protected:
  ViewQueue* Manager() const override;
};

class BuildingSimpleViewManager
    : public ViewManager<BuildingSimpleViewManager, ViewQueue::Group::Buildings> {};
