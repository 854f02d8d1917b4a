/*
 * Checks what is typed into an account form and follows its request to the server until it is
 * answered. Each change of a field strips the text, sets its Invalid flag and ends in
 * RefreshFormValidation. BeginToWait notes in the shared question which form asks; the handlers of
 * the answers ignore the others. A request may end twice, first as cut off and then by a late
 * answer, so a failure leaves the question open and only EndsTheWait closes it.
 */
#include "session/pages/AccountForm.h"

#include "engine/language/Utf16.h"
#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "net/IfCutOff.h"
#include "protocol/Account.h"
#include "session/AuthenticationManager.h"
#include "session/pages/TypedEmail.h"
#include "texts/StringTable.h"
#include "texts/TextUtils.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/MenuSystem.h"
#include "ui/widgets/EmojiManager.h"

MEMBERS(AccountForm, email, password, repeatPassword, InvalidEmail, InvalidPassword,
        InvalidRepeatPassword, FormIsValid, Missing, Processing, OnEmailChanged, OnPasswordChanged,
        OnRepeatPasswordChanged)

using Status = StoredAccount::ErrorStatus;

namespace {

constexpr int kShortestPassword = 6;  // in 16-bit units

struct Question {
  Handle<AccountForm> form;                  // none once it is answered
  std::string email;                         // which it gave
  std::optional<std::string> pendingBefore;  // the one whose link he had not followed by then
};
Global<Question> asked;  // of the server, the last time

// None where no verification is pending, whatever address PendingEmail still holds.
std::optional<std::string> PendingEmail() {
  const AuthenticationManager& account = *AuthenticationManager::Instance;
  if (!account.GetAccountPendingVerification()) return {};
  return *account.PendingEmail;
}

bool IsTooShort(const InputField& field) { return Utf16Length(*field.text) < kShortestPassword; }

/// Nobody could type it again on another keyboard.
void StripInvalidCharacters(InputField& field) {
  field.text = TextUtils::RemoveControlCharacters(EmojiManager::StripEmojis(*field.text));
}

Strings ProblemOf(Status status) {
  using enum Strings;
  switch (status) {
    case Status::UpgradeDuplicateEmail:
      return ACCOUNT_REGISTER_DUPLICATE_EMAIL;
    case Status::UpgradeNotGuest:
      return ACCOUNT_REGISTER_NOT_GUEST;
    case Status::UpgradeNotWhiteListed:
      return ACCOUNT_NOT_WHITELISTED;
    // Statuses without a text of their own, such as UpgradeDuplicateUsername, get the general one.
    default:
      return ACCOUNT_REGISTER_FAILURE;
  }
}

}  // namespace

void AccountForm::OnCreate() {
  DialogSystem::OnPagesUpdated += {this, &AccountForm::ForgetOnceClosed};
}

void AccountForm::OnShow(const GuiPageParameters&) {
  Processing = false;
  OnEmailChanged();
  // The qualified call runs this class's version even if a subclass overrides it. Both checks run
  // on showing, because the fields may still hold text from before.
  AccountForm::OnPasswordChanged();
}

/// A dialog that is covered may close without being shown, and hidden, again.
void AccountForm::ForgetOnceClosed() {
  const GuiPage& page = ParentPage();
  if (page.IsOpen() || DialogSystem::PageIsOpen(page.Identifier())) return;
  // Only the passwords are wiped; the address stays for the next time.
  password->text = "";
  if (repeatPassword) repeatPassword->text = "";
}

void AccountForm::OnEmailChanged() {
  StripInvalidCharacters(*email);
  InvalidEmail = !TextUtils::ValidateEmail(TypedEmail(*email));
  RefreshFormValidation();
}

void AccountForm::OnPasswordChanged() {
  StripInvalidCharacters(*password);
  InvalidPassword = IsTooShort(*password);
  // A new password can make or break the match with the repeated one, so that is checked again.
  // The form as a whole is refreshed from there.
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
  // Only the first problem is named, in the order of the fields: with a bad address and the
  // password "abc", the player reads about the address.
  const Strings missing = InvalidEmail      ? Strings::ACCOUNT_EMAIL_MISSING
                          : InvalidPassword ? Strings::ACCOUNT_PASSWORD_SHORT
                          : differs         ? Strings::ACCOUNT_PASSWORDS_DIFFER
                                            : Strings::NONE;
  FormIsValid = missing == Strings::NONE;
  // Who has not begun yet has made no mistake.
  const bool isUntouched = email->text->empty() && password->text->empty();
  // An untouched form shows no message, but FormIsValid stays false.
  Missing = FormIsValid || isUntouched ? "" : StringTable::GetString(missing);
}

void AccountForm::BeginToWait() {
  Processing = true;
  // The pending address has to be noted before the server can change it, since OnRegistrationSent
  // compares against it. A new question replaces the last one, whose form then no longer reacts.
  asked = {*this, TypedEmail(*email), PendingEmail()};
}

// True once per question, and only for the form that asked. The e-mail stays in the question,
// because AskToVerifyEmail needs it afterwards.
bool AccountForm::EndsTheWait() {
  if (asked.form != this) return false;
  asked.form = nullptr;
  // If the line has broken meanwhile, he may still read that the server could not be reached.
  DialogSystem::ClosePage(message_);
  return true;
}

void AccountForm::ShowMessage(OptionallyLocalisedString heading,
                              OptionallyLocalisedString message) {
  // The form counts as processing until the player closes the message. It is kept in message_ so
  // that EndsTheWait can close this very dialog.
  message_ = GeneralInfoDialogParameters{.headingText = std::move(heading),
                                         .infoText = std::move(message),
                                         .onDialogClosed = {this, [this] { Processing = false; }}};
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_general_info, message_});
}

bool AccountForm::HasFailed(int messageId, int status) const {
  return asked.form == this && (IsRefused(status) || IsCutOff(messageId, status));
}

void AccountForm::OnRegistrationSent(int messageId, int status) {
  if (!HasFailed(messageId, status)) return;
  // After a lost line the login has told. He may have waited for another link before.
  const std::optional<std::string> pending = PendingEmail();
  // With no address pending before and one now, the registration got through although its answer
  // was lost. If the same address was pending before, that proves nothing, and the player reads of
  // a connection failure.
  const bool isRegistered = IsLost(status) && pending && pending != asked.pendingBefore;
  if (!isRegistered) {
    // The question stays open here, so a late answer from the server can still replace this
    // message.
    return ShowMessage(Strings::REGISTRATION_ERROR, Strings::ACCOUNT_CONNECTION_FAILURE);
  }
  EndsTheWait();
  Processing = false;
  AskToVerifyEmail();
}

void AccountForm::OnUpgradeAccountStatus(const Server::UpgradeAccountStatus& answer) {
  if (!EndsTheWait()) return;
  if (answer.status != 0) {
    return ShowMessage(Strings::REGISTRATION_ERROR, ProblemOf(Status(answer.status)));
  }
  Processing = false;
  // The page of the account hears of it as well, and tells the player.
  if (MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_account_management) return;
  AskToVerifyEmail();
}

void CloseAccountForms() {
  using enum GuiPageIdentifier;
  DialogSystem::ClosePages({s_dialog_registration, s_dialog_email_registration});
}

// Relies on an e-mail noted by BeginToWait. The address is set before the pending state, as
// whoever hears of the changed type may look at it. The forms close first, then the notice
// appears.
void AskToVerifyEmail() {
  AuthenticationManager::Instance->PendingEmail = asked.email;
  AuthenticationManager::Instance->SetAccountPendingVerification(true);
  CloseAccountForms();
  GeneralInfoDialog::ShowAtOnce({Strings::MENU_VALIDATE_EMAIL, Strings::MENU_VALIDATE_EMAIL_DESC});
}
