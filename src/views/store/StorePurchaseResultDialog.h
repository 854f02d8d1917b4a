#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

/// Shows what the player has bought, or got out of items.
class StorePurchaseResultDialog : public GuiPageContent {
 public:
  Bindable<std::vector<ResourceAmount>> ResourcesGained;
  Bindable<bool> NoPurchase, RealMoneyIAP;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters& parameters) override;
};
