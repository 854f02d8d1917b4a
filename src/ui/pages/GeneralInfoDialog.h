#pragma once

#include "engine/objects/Bindable.h"
#include "texts/OptionallyLocalisedString.h"
#include "ui/pages/GuiPageContent.h"

struct GeneralInfoDialogParameters {
  OptionallyLocalisedString headingText, infoText;
  OptionallyLocalisedString buttonText = Strings::BUTTON_OK;
  std::string debugText{};  ///< small, for those who look into an error
  /// The message is gone, however that came about. Another dialog that covers it does not count.
  Callback<void()> onDialogClosed{};

  /// Every message is one of its own.
  bool operator==(const GeneralInfoDialogParameters&) const { return false; }
};

/// Tells the player something that needs no choice. The system's own messages are of this kind, so
/// it survives DialogSystem::CloseAllPages.
///
///   GeneralInfoDialog::ShowDialog({Strings::LOGIN_ERROR, Strings::LOGIN_FIELD_EMPTY});
class GeneralInfoDialog : public GuiPageContent {
 public:
  /// After all other dialogs.
  static void ShowDialog(GeneralInfoDialogParameters message);
  /// In front of them, for what the player has just done.
  static void ShowAtOnce(GeneralInfoDialogParameters message);

  Bindable<std::string> HeadingText, InfoText, ButtonText, DebugText;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
  void OnHide(const GuiPageParameters& parameters) override;
};
