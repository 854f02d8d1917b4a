#pragma once

#include "city/activities/BuildingPage.h"
#include "definitions/EffectDefinitions.h"

/// The details of one building, for the BuildingView of the page.
class CityBuildingInfoDialog : public BuildingPage {
 public:
  Bindable<std::vector<EffectDefinition>> Effects;  // of all its levels
  Bindable<bool> HasFTUEDialogData;                 // there is more to know about it
  Bindable<std::string> DialogData;

 protected:
  void Refresh() override;
};
