#include "session/pages/LoginPage.h"

#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "saving/PropertyStore.h"
#include "session/AuthenticationManager.h"
#include "session/PasswordResetServer.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"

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
  if (email->text->empty() || password->text->empty()) {
    return GeneralInfoDialog::ShowDialog({Strings::LOGIN_ERROR, Strings::LOGIN_FIELD_EMPTY});
  }
  AuthenticationManager& account = *AuthenticationManager::Instance;
  account.Username = *email->text;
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
  if (!email->text->empty()) PasswordResetServer::Email = *email->text;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_password_reset_page});
  PropertyStore::Save();
}
