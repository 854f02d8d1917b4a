#pragma once

#include "city/buildings/panels/AdditionalBuildingInfoView.h"
#include "definitions/ResourceAmount.h"

/// Over the forge: what is being made there.
class CraftingBuildingView : public AdditionalBuildingInfoView {
 public:
  Bindable<bool> IsCrafting;
  Bindable<ResourceAmount> CurrentJob;     // the recipe, also of what is done; else of no type
  Bindable<ResourceAmount> CurrentOutput;  // while it is being made
  Bindable<DateTime> EndDate;

  void Refresh() override;
  /// For a button.
  void SpeedupCurrentJob();

 protected:
  void OnEnable() override;
};
