/*
 * Passes messages to the dialog system as page requests and fills the bound texts once the page is
 * shown. The entry points change no text themselves: the parameters travel with the request and
 * come back in OnShow, and again in OnHide, where the sender's callback runs.
 */
#include "ui/pages/GeneralInfoDialog.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(GeneralInfoDialog, HeadingText, InfoText, ButtonText, DebugText)

void GeneralInfoDialog::ShowDialog(GeneralInfoDialogParameters message) {
  DialogSystem::EnqueuePage({GuiPageIdentifier::s_dialog_general_info, std::move(message)});
}

void GeneralInfoDialog::ShowAtOnce(GeneralInfoDialogParameters message) {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_general_info, std::move(message)});
}

void GeneralInfoDialog::OnShow(const GuiPageParameters& parameters) {
  static const char* const kMissing = "<missing>";
  const auto* given = parameters.As<GeneralInfoDialogParameters>();
  // A copy with placeholders for the three texts, so the page stays readable when it is opened
  // without parameters of its own.
  const GeneralInfoDialogParameters message =
      given ? *given : GeneralInfoDialogParameters{kMissing, kMissing, kMissing};
  HeadingText = message.headingText.ToString();
  InfoText = message.infoText.ToString();
  ButtonText = message.buttonText.ToString();
  DebugText = message.debugText;
}

void GeneralInfoDialog::OnHide(const GuiPageParameters& parameters) {
  const auto* message = parameters.As<GeneralInfoDialogParameters>();
  // A page that is only covered is hidden as well, so the hide alone doesn't prove that the
  // message is gone.
  const bool isOnlyCovered = DialogSystem::PageIsOpen(parameters);
  if (message && !isOnlyCovered) message->onDialogClosed();
}
