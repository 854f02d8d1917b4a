#pragma once

#include "engine/objects/Bindable.h"
#include "session/LoginPageParameters.h"
#include "ui/pages/GuiPageContent.h"

class InputField;

/// Where a player who is not signed in chooses how he wants to play: with an e-mail address, with
/// Facebook or as a guest. It tells him why he has come here, if there is anything to tell.
class LoginPage : public GuiPageContent {
 public:
  Handle<InputField> email, password;  // the scene sets them
  /// The guest's account can be had again.
  Bindable<bool> LoggedOutOfGuestAccount;

  void AttemptEmailLogIn();
  void AttemptFacebookLogIn();
  void AttemptGuestLogin();
  void ShowPasswordResetPage();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  Task Tell(LoginPageParameters told);
};
