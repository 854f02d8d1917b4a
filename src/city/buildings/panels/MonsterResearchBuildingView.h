#pragma once

#include "city/buildings/panels/AdditionalBuildingInfoView.h"

/// Over the building where monsters are studied: what is being researched, anywhere in the city.
class MonsterResearchBuildingView : public AdditionalBuildingInfoView {
 public:
  Bindable<bool> Locked, IsResearching;
  Bindable<Ref<EntityUpgrade>> Upgrade;

  void Refresh() override;

 protected:
  void OnEnable() override;
};
