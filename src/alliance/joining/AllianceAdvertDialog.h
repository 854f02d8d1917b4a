#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

/// Tells a player who was never in an alliance what he gets for joining one.
class AllianceAdvertDialog : public GuiPageContent {
 public:
  Bindable<std::vector<ResourceAmount>> JoinReward;

  void ShowAlliances();

 protected:
  /// BooleanPageParameters tell whether it came by itself, and not with the list of alliances.
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  bool createdByInterstitialManager_ = false;
};
