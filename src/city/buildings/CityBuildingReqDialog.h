#pragma once

#include "city/activities/BuildingPage.h"
#include "city/buildings/BuildingPreview.h"

class BuildingView;

/// What the next step of a building needs, planned or standing. One that is only planned is seen in
/// the city meanwhile.
class CityBuildingReqDialog : public BuildingPage {
 public:
  /// What the step is for the player.
  enum class Step { None, Build, Upgrade, Unlock, Clear };

  Handle<BuildingView> view;  ///< shows the building, and does what the buttons say

  Bindable<Ref<EntityUpgrade>> CurrentUpgrade;  // the research that runs
  Bindable<bool> ShowRequirements;
  Bindable<bool> HasStep, HasInstantStep;
  Bindable<bool> IsArkAway;  // so that its dock has to wait
  Bindable<std::string> StepName;

  /// For the buttons. `instant` means at once, for gold.
  void Begin(bool instant);

 protected:
  void Refresh() override;
  /// What the player has changes, and with it what is met.
  double SecondsBetweenRefreshes() const override { return 0.5; }
  void OnShow(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  Step step_{};
  bool hasBegun_ = false;  // the player stays where he builds
  BuildingPreview preview_;
};
