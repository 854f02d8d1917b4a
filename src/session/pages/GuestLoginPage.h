#pragma once

#include "session/pages/AccountForm.h"
#include "ui/pages/TypePageParameters.h"

namespace Server {
struct ResendVerificationStatus;
}  // namespace Server

/// Gives a guest's account an e-mail address, with which it can be had on other devices, or, with
/// BooleanPageParameters{true}, signs the player in to an account that has one.
class GuestLoginPage : public AccountForm {
 public:
  Bindable<bool> MayRegister;            // also anew: the address may have been mistyped
  Bindable<bool> IsPendingVerification;  // he has to follow the link in the mail
  Bindable<bool> IsRegistered;
  Bindable<bool> IsLoggingIntoExisting;  // it does nothing else

  void SetRequestNewsletter(bool wanted) { requestNewsletter_ = wanted; }
  // The first two ask the player before they do it.
  void RegisterAccount();
  void ResendVerification();
  void LoginAccount();
  /// Asks for the account in a dialog.
  void ShowSignIn();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;
  bool NeedsRepetition() const override { return !*IsLoggingIntoExisting; }

 private:
  void ShowAccount();
  void DoRegisterAccount();
  void DoResendVerification();
  void OnResendVerificationStatus(const Server::ResendVerificationStatus& answer);

  bool requestNewsletter_ = false;
};
