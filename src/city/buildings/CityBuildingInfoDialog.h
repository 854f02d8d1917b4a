#pragma once

#include "city/activities/BuildingPage.h"
#include "definitions/EffectDefinitions.h"
#include "definitions/TutorialDefinitions.h"

/// The details of one building, standing or planned, for the BuildingView of the page.
class CityBuildingInfoDialog : public BuildingPage {
 public:
  /// Of all its levels; of a planned one those of the first.
  Bindable<std::vector<EffectDefinition>> Effects;
  Bindable<std::vector<Ref<DialogDataDefinition>>> DialogData;  // explains such buildings

 protected:
  void Refresh() override;
};
