#pragma once

#include "definitions/EffectDefinitions.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

/// The player's hero has reached a level: what that gives him.
class HeroLevelUpDialog : public GuiPageContent {
 public:
  Bindable<std::vector<EffectDefinition>> Rewards;

 protected:
  void OnShow(const GuiPageParameters&) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
};
