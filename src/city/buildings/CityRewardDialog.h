#pragma once

#include "definitions/ResourceAmount.h"
#include "model/entities/Entity.h"
#include "ui/pages/GuiPageContent.h"

/// Shows what the player gets: for a contest of the arena, for a building that he can clear away
/// here by the page's BuildingView, or just so.
class CityRewardDialog : public GuiPageContent {
 public:
  Bindable<std::vector<ResourceAmount>> Loot;
  Bindable<Ref<::Entity>> Entity;
  Bindable<bool> HasBuilding;  // it is about one

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
};
