#pragma once

#include "city/buildings/OversightTimes.h"
#include "city/buildings/panels/AdditionalBuildingInfoView.h"

/// Over a building that yields resources: its oversight.
class ResourceBuildingSimpleView : public AdditionalBuildingInfoView, public OversightTimes {
 public:
  Bindable<int> CurrentLevel;
  Bindable<bool> CurrentlyUpgrading;

  void Refresh() override;
};
