#pragma once

#include "city/alerts/BuildingAlert.h"
#include "definitions/ResourceAmount.h"

/// The crystals that a residence has gathered.
class CrystalAlert : public BuildingAlert {
 public:
  Bindable<int> CrystalsToCollect;
  Bindable<ResourceAmount> CrystalResourceAmount;  // the same, for what flies

 protected:
  bool IsReady() override;
  void OnActivated() override;
  void OnEnable() override;
};
