#pragma once

#include "engine/values/Callback.h"
#include "ui/pages/GuiPageContent.h"

/// Tells the player that he lacks something, and leads him to the gold store.
class GoldFlowDialog : public GuiPageContent {
 public:
  void GoToStore();
  void CancelGoldBuy();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  Callback<void()> onCancel_;
};
