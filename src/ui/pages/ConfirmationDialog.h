#pragma once

#include "engine/assets/Sprite.h"
#include "engine/objects/Bindable.h"
#include "texts/OptionallyLocalisedString.h"
#include "ui/pages/GuiPageContent.h"

struct ConfirmationDialogParameters {
  OptionallyLocalisedString headingText, infoText;
  Callback<void()> okAction, cancelAction;
  /// On the buttons: what each does.
  OptionallyLocalisedString okText = Strings::BUTTON_YES, cancelText = Strings::BUTTON_NO;
  bool isForGood = false;  // it can't be undone, and has a red button

  /// Every question is one of its own.
  bool operator==(const ConfirmationDialogParameters&) const { return false; }
};

/// Asks the player before anything costly.
///
///   ConfirmationDialog::ShowConfirm({.headingText = Strings::MENU_QUIT,
///                                    .infoText = Strings::MENU_QUIT_PROMPT,
///                                    .okAction = &Application::Quit,
///                                    .okText = Strings::MENU_QUIT,
///                                    .cancelText = Strings::BUTTON_STAY});
class ConfirmationDialog : public GuiPageContent {
 public:
  using Action = Callback<void()>;

  /// In front of any other dialog.
  static void ShowConfirm(ConfirmationDialogParameters question);
  /// Acts at once where there is nothing to ask.
  static void ShowConfirmIfNeeded(bool doConfirm, ConfirmationDialogParameters question);

  Bindable<std::string> Head, Info, OkText, CancelText;
  Bindable<Handle<Sprite>> OkSlab, OkSlabPressed;

  /// For the buttons: the question closes, then what was chosen happens.
  void OnOK() { Answer(okAction_); }
  void OnCancel() { Answer(cancelAction_); }

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  void Answer(const Action& chosen);

  Action okAction_, cancelAction_;
};
