#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

class Toggle;

/// Asks before gold or tickets are spent, until the player wants to be asked no more.
class PurchaseConfirmationDialog : public GuiPageContent {
 public:
  Bindable<::ResourceAmount> ResourceAmount;
  Bindable<std::string> PurchaseName;
  Handle<Toggle> doNotReshow;  ///< counts when the dialog closes, whatever the answer

  void Confirm();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  Callback<void()> onConfirmed_;
};
