#pragma once

#include "assets/BindableAsset.h"
#include "city/buildings/panels/AdditionalBuildingInfoView.h"
#include "engine/assets/Sprite.h"
#include "engine/math/Colour.h"

/// Over the city's gate: what protects the city, and until when. Of several protections an active
/// one counts first, then what ends first.
class EntranceGateSimpleView : public AdditionalBuildingInfoView {
 public:
  Handle<Sprite> entrenchmentIcon;
  Colour preparationColour, activeColour, recoveryColour;

  Bindable<bool> IsPhaseActive;  // there is one
  Bindable<bool> IsPreparationPhase, IsEntrenchmentActivePhase, IsShieldActivePhase;
  Bindable<bool> IsRecoveryPhase,
      IsRecoveryInstantPhase;  // the latter after one that began at once
  Bindable<DateTime> EntrenchmentPhaseEndTime;
  Bindable<Colour> PhaseColour;
  BindableAsset<Sprite> EntrenchmentTypeIcon;  // of a shield, the item that raised it

  void Refresh() override;

 protected:
  void OnEnable() override;
};
