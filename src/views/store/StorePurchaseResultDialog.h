#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/objects/Bindable.h"
#include "model/cards/Card.h"
#include "ui/pages/GuiPageContent.h"

/// Shows what the player has bought, or what he got for his items.
class StorePurchaseResultDialog : public GuiPageContent {
 public:
  Bindable<std::vector<ResourceAmount>> ResourcesGained;
  Bindable<std::vector<Ref<Card>>> CardsGained;
  Bindable<bool> RealMoneyIAP;  // paid with money

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};
