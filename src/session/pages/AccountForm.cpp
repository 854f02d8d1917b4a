#include "session/pages/AccountForm.h"

#include "engine/language/Utf16.h"
#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "session/AuthenticationManager.h"
#include "texts/StringTable.h"
#include "texts/TextUtils.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/MenuSystem.h"
#include "ui/widgets/EmojiManager.h"

MEMBERS(AccountForm, email, password, repeatPassword, InvalidEmail, InvalidPassword,
        InvalidRepeatPassword, FormIsValid, Missing, Processing, OnEmailChanged, OnPasswordChanged,
        OnRepeatPasswordChanged)

namespace {

constexpr int kShortestPassword = 6;  // in 16-bit units

bool IsTooShort(const InputField& field) { return Utf16Length(*field.text) < kShortestPassword; }

/// Nobody could type it again on another keyboard.
void StripInvalidCharacters(InputField& field) {
  field.text = TextUtils::RemoveControlCharacters(EmojiManager::StripEmojis(*field.text));
}

}  // namespace

void AccountForm::OnShow(const GuiPageParameters&) {
  Processing = false;
  OnEmailChanged();
  AccountForm::OnPasswordChanged();
}

void AccountForm::OnHide(const GuiPageParameters&) {
  if (showsMessage_) return;
  password->text = "";
  if (repeatPassword) repeatPassword->text = "";
}

void AccountForm::OnEmailChanged() {
  StripInvalidCharacters(*email);
  InvalidEmail = !TextUtils::ValidateEmail(*email->text);
  RefreshFormValidation();
}

void AccountForm::OnPasswordChanged() {
  StripInvalidCharacters(*password);
  InvalidPassword = IsTooShort(*password);
  OnRepeatPasswordChanged();
}

void AccountForm::OnRepeatPasswordChanged() {
  if (repeatPassword) {
    StripInvalidCharacters(*repeatPassword);
    InvalidRepeatPassword = IsTooShort(*repeatPassword) || *repeatPassword->text != *password->text;
  }
  RefreshFormValidation();
}

void AccountForm::RefreshFormValidation() {
  const bool differs = NeedsRepetition() && InvalidRepeatPassword;
  const Strings missing = InvalidEmail      ? Strings::ACCOUNT_EMAIL_MISSING
                          : InvalidPassword ? Strings::ACCOUNT_PASSWORD_SHORT
                          : differs         ? Strings::ACCOUNT_PASSWORDS_DIFFER
                                            : Strings::NONE;
  FormIsValid = missing == Strings::NONE;
  Missing = FormIsValid ? "" : StringTable::GetString(missing);
}

void AccountForm::ShowMessage(OptionallyLocalisedString heading,
                              OptionallyLocalisedString message) {
  showsMessage_ = true;
  GeneralInfoDialog::ShowAtOnce(
      {.headingText = std::move(heading),
       .infoText = std::move(message),
       .onDialogClosed = {this, [this] { Processing = showsMessage_ = false; }}});
}

void AccountForm::OnRegistered() {
  Processing = false;
  // The page of the account hears of it as well, and tells the player.
  if (MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_account_management) return;
  AskToVerifyEmail();
}

void AskToVerifyEmail() {
  AuthenticationManager::Instance->SetAccountPendingVerification(true);
  DialogSystem::CloseCurrentPage();
  GeneralInfoDialog::ShowAtOnce({Strings::MENU_VALIDATE_EMAIL, Strings::MENU_VALIDATE_EMAIL_DESC});
}
