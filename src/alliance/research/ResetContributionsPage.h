#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

/// The player has given for research as often as he may today, and can buy himself more.
class ResetContributionsPage : public GuiPageContent {
 public:
  Bindable<ResourceAmount> ResetCost;
  Bindable<bool> CanBuy;  // he hasn't just done so

  void ResetContributions();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override { Refresh(); }

 private:
  void Refresh();
};
