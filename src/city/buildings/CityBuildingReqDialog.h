#pragma once

#include "city/buildings/BuildingPreview.h"
#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class BuildingView;
class Entity;
class EntityUpgrade;

/// What the next step of a building needs, planned or standing. One that is only planned is seen in
/// the city meanwhile.
class CityBuildingReqDialog : public GuiPageContent {
 public:
  /// What the step is for the player.
  enum class Step { None, Build, Upgrade, Unlock, Clear };

  Handle<BuildingView> building;  ///< shows the Entity, and does what the buttons say

  Bindable<Ref<::Entity>> Entity;
  Bindable<Ref<EntityUpgrade>> CurrentUpgrade;  // the research that runs
  Bindable<bool> ShowRequirements;
  Bindable<bool> HasStep, HasInstantStep;
  Bindable<std::string> StepName;

  /// For the buttons. `instant` means at once, for gold.
  void Begin(bool instant);

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  void OnEntityStateUpdated(const std::vector<Ref<::Entity>>& entities);
  void Refresh();
  Task RefreshRepeatedly();

  Step step_{};
  bool hasBegun_ = false;  // the player stays where he builds
  TaskHandle refreshing_;
  BuildingPreview preview_;
};
