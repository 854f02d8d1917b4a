#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"
#include "session/PasswordResetServer.h"
#include "session/pages/TypedEmail.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Asks for the address to which the authentication server shall send a mail for a new password.
class PasswordResetPage : public GuiPageContent {
 public:
  Handle<InputField> email;  // the scene sets it

  void AttemptResetPassword();

 protected:
  void OnShow(const GuiPageParameters&) override;
};

}  // namespace

MEMBERS(PasswordResetPage, email, AttemptResetPassword)

void PasswordResetPage::OnShow(const GuiPageParameters&) {
  email->text = std::string(PasswordResetServer::Email);
}

void PasswordResetPage::AttemptResetPassword() {
  if (PasswordResetServer::SendingRequest) return;
  const std::string address = TypedEmail(*email);
  if (address.empty()) {
    return GeneralInfoDialog::ShowAtOnce(
        {Strings::PASSWORD_RESET_ERROR, Strings::PASSWORD_RESET_INVALID_REQUEST});
  }
  PasswordResetServer::Email = address;
  DialogSystem::CloseCurrentPage();
  PasswordResetServer::AttemptPasswordReset();
}
