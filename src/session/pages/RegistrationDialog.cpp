#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"
#include "net/GameServer4X.h"
#include "protocol/Account.h"
#include "session/pages/AccountForm.h"
#include "session/pages/TypedEmail.h"

namespace {

/// The short way to give a guest's account an e-mail address.
class RegistrationDialog : public AccountForm {
 public:
  /// What was typed again counts for the password of that moment.
  void OnPasswordChanged() override;
  void RegisterAccount();

 protected:
  void OnEnable() override {
    Listen(GameServer4X::_onUpgradeAccountStatus, &RegistrationDialog::OnUpgradeAccountStatus);
  }
};

}  // namespace

MEMBERS(RegistrationDialog, RegisterAccount)

void RegistrationDialog::OnPasswordChanged() {
  const bool wasInvalid = InvalidRepeatPassword;
  AccountForm::OnPasswordChanged();
  if (!wasInvalid) return;
  InvalidRepeatPassword = true;
  RefreshFormValidation();
}

void RegistrationDialog::RegisterAccount() {
  BeginToWait();
  const Server::UpgradeAccount request{.email = TypedEmail(*email), .password = *password->text};
  GameServer4X::Send(request, {this, &RegistrationDialog::OnRegistrationSent});
}
