/*
 * Registers a guest with an e-mail address, sends the verification mail again, or signs in to an
 * existing account. Registering and resending first ask for confirmation, then call BeginToWait
 * and send; the outcome comes later as a server event. Signing in works differently: it writes the
 * typed data into AuthenticationManager and gets its result through two callbacks. ShowAccount
 * keeps the page's flags in step with the account.
 */
#include "session/pages/GuestLoginPage.h"

#include "diagnostics/telemetry/MetricsCollector.h"
#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "protocol/Account.h"
#include "session/AuthenticationManager.h"
#include "session/pages/TypedEmail.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"

MEMBERS(GuestLoginPage, MayRegister, IsPendingVerification, IsRegistered, IsLoggingIntoExisting,
        SetRequestNewsletter, RegisterAccount, ResendVerification, LoginAccount, ShowSignIn)

using enum Strings;
using Status = StoredAccount::ErrorStatus;

void GuestLoginPage::OnEnable() {
  // These two aren't tied to the page being open, unlike the one below, since an answer may come
  // after the player has closed the form.
  Listen(GameServer4X::_onUpgradeAccountStatus, &GuestLoginPage::OnUpgradeAccountStatus);
  Listen(GameServer4X::_onResendVerificationStatus, &GuestLoginPage::OnResendVerificationStatus);
  ListenWhileOpen(AuthenticationManager::Instance->AccountType.Changed,
                  &GuestLoginPage::ShowAccount);
}

void GuestLoginPage::OnShow(const GuiPageParameters& parameters) {
  const AuthenticationManager& account = *AuthenticationManager::Instance;
  const auto* signsIn = parameters.As<BooleanPageParameters>();
  // Without the parameter, or with false, the form is for registering.
  IsLoggingIntoExisting = signsIn && signsIn->value;
  if (IsLoggingIntoExisting) {
    // Filled in only on a fresh showing; OnReturn alone leaves what the player has typed.
    email->text = *account.Username;
    password->text = account.Password;
  }
  OnReturn(parameters);
}

void GuestLoginPage::OnReturn(const GuiPageParameters& parameters) {
  // The base is named on purpose: a plain OnShow would call this page's own, which calls OnReturn
  // again without end.
  AccountForm::OnShow(parameters);
  ShowAccount();
}

void GuestLoginPage::ShowAccount() {
  const AuthenticationManager& account = *AuthenticationManager::Instance;
  IsPendingVerification = account.GetAccountPendingVerification();
  IsRegistered = account.EmailAccountValid();
  MayRegister = !*IsRegistered;
}

void GuestLoginPage::RegisterAccount() {
  ConfirmationDialog::ShowConfirm(
      {.headingText = ACCOUNT_REGISTER_CONFIRMATION_TITLE,
       .infoText = {ACCOUNT_REGISTER_CONFIRMATION, {{TypedEmail(*email)}}},
       .okAction = {this, &GuestLoginPage::DoRegisterAccount},
       .okText = ACCOUNT_REGISTER_CONFIRMATION_TITLE,
       .cancelText = BUTTON_LATER});
}

void GuestLoginPage::DoRegisterAccount() {
  // Comes before sending, so that the wait is already on record when an answer arrives.
  BeginToWait();
  const Server::UpgradeAccount request{.email = TypedEmail(*email),
                                       .password = *password->text,
                                       .username = PlayerState::me->Name()};
  // This callback tells how the sending went. Whether the account was upgraded is told separately,
  // to OnUpgradeAccountStatus.
  GameServer4X::Send(request, {this, [this](int id, int status) {
                                 OnRegistrationSent(id, status);
                                 if (IsHandled(status) && requestNewsletter_) {
                                   MetricsCollector::SendRequestNewsletter(true);
                                 }
                               }});
}

void GuestLoginPage::ResendVerification() {
  ConfirmationDialog::ShowConfirm({.headingText = ACCOUNT_RESEND_TITLE,
                                   .infoText = ACCOUNT_RESEND_QUESTION,
                                   .okAction = {this, &GuestLoginPage::DoResendVerification},
                                   .okText = BUTTON_SEND,
                                   .cancelText = BUTTON_LATER});
}

void GuestLoginPage::DoResendVerification() {
  BeginToWait();
  GameServer4X::Send(Server::ResendVerification(), {this, [this](int id, int status) {
                                                      // Success is silent here, because
                                                      // OnResendVerificationStatus brings the message for
                                                      // it.
                                                      if (!HasFailed(id, status)) return;
                                                      ShowMessage(ACCOUNT_RESEND_TITLE,
                                                                  ACCOUNT_RESEND_FAILURE);
                                                    }});
}

void GuestLoginPage::OnResendVerificationStatus(const Server::ResendVerificationStatus& answer) {
  // Drops an answer that another form is waiting for, so the player isn't told twice.
  if (!EndsTheWait()) return;
  const Status status = Status(answer.status);
  ShowMessage(ACCOUNT_RESEND_TITLE, status == Status::None ? ACCOUNT_RESEND_SUCCEEDED
                                    : status == Status::VerificationNotGuest
                                        ? ACCOUNT_RESEND_NOT_GUEST
                                        : ACCOUNT_RESEND_FAILURE);
}

/// The answer counts even if the form has been closed and unloaded meanwhile.
void GuestLoginPage::LoginAccount() {
  AuthenticationManager& account = *AuthenticationManager::Instance;
  // Kept by value, since the refusal comes after this method has returned.
  const std::string before = *account.Username;
  // The login call is given only callbacks, so the manager has to hold the name and password
  // before it.
  account.Username = TypedEmail(*email);
  account.Password = *password->text;
  // Set directly, without BeginToWait, because the result comes to the callbacks below and not
  // through EndsTheWait.
  Processing = true;
  auto enter = [] {
    DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_email_registration);
  };
  // Puts the old name back but empties the password: if "a" was stored and "b" is refused, the
  // name is "a" again and the password has to be typed anew. It holds nothing of the form, which
  // may be gone by then.
  auto refuse = [&account, before](const OptionallyLocalisedString& title,
                                   const OptionallyLocalisedString& message) {
    account.Username = before;
    account.Password = "";
    // The form is closed before the message is shown, so it isn't left behind it still processing.
    DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_email_registration);
    GeneralInfoDialog::ShowAtOnce({title, message});
  };
  account.SendEmailAccountLogin({kNoOwner, enter}, {kNoOwner, refuse});
}

void GuestLoginPage::ShowSignIn() {
  // Opens the form with true, so that OnShow fills in the stored name and password.
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_email_registration, BooleanPageParameters{true}});
}
