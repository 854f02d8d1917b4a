#pragma once

#include "ui/pages/GuiPageContent.h"

class InputField;

struct AuctionSearchDialogParameters {
  std::string Text;  // that is searched for now
  Callback<void(const std::string&)> OnConfirmPressed;

  bool operator==(const AuctionSearchDialogParameters&) const = default;
};

/// The player enters part of the name of a monster or skill.
class AuctionSearchDialog : public GuiPageContent {
 public:
  Handle<InputField> inputField;

  void OnConfirm();
  /// He looks for nothing special any more.
  void ClearInput();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
};
