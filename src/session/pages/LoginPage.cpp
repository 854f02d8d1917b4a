#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "saving/PropertyStore.h"
#include "session/AuthenticationManager.h"
#include "session/LoginPageParameters.h"
#include "session/PasswordResetServer.h"
#include "session/pages/TypedEmail.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GuiPageContent.h"

namespace {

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

}  // namespace

MEMBERS(LoginPage, email, password, LoggedOutOfGuestAccount, AttemptEmailLogIn,
        AttemptFacebookLogIn, AttemptGuestLogin, ShowPasswordResetPage)

void LoginPage::OnShow(const GuiPageParameters& parameters) {
  AuthenticationManager& account = *AuthenticationManager::Instance;
  LoggedOutOfGuestAccount = account.GuestAccountLoggedOut;
  email->text = *account.Username;
  password->text = account.Password;
  const auto* told = parameters.As<LoginPageParameters>();
  if (told && told->LoginMessage.HasContent()) StartTask(Tell(*told));
  account.PromptFromNowOn();
}

/// Once the page can be seen, which stands behind the message.
Task LoginPage::Tell(LoginPageParameters told) {
  co_await Seconds(0.3);
  GeneralInfoDialog::ShowDialog({told.LoginTitle, told.LoginMessage});
}

void LoginPage::AttemptEmailLogIn() {
  const std::string address = TypedEmail(*email);
  if (address.empty() || password->text->empty()) {
    return GeneralInfoDialog::ShowDialog({Strings::LOGIN_ERROR, Strings::LOGIN_FIELD_EMPTY});
  }
  AuthenticationManager& account = *AuthenticationManager::Instance;
  account.Username = address;
  account.Password = *password->text;
  account.BeginEmailAccountLogin();
  PropertyStore::Save();
}

void LoginPage::AttemptFacebookLogIn() { AuthenticationManager::Instance->BeginFacebookLogin(); }

void LoginPage::AttemptGuestLogin() {
  AuthenticationManager::Instance->BeginForceGuestLogin();
  PropertyStore::Save();
}

void LoginPage::ShowPasswordResetPage() {
  const std::string address = TypedEmail(*email);
  if (!address.empty()) PasswordResetServer::Email = address;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_password_reset_page});
  PropertyStore::Save();
}
