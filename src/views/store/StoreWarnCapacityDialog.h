#pragma once

#include "engine/values/Callback.h"
#include "ui/pages/GuiPageContent.h"

/// Asks the player whether he wants something though his stores can't hold all of it.
class StoreWarnCapacityDialog : public GuiPageContent {
 public:
  void ConfirmPurchase();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  Callback<void()> onConfirmed_;
};
