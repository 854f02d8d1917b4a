#include "session/pages/RegistrationDialog.h"

#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"
#include "net/GameServer4X.h"
#include "protocol/Account.h"

MEMBERS(RegistrationDialog, RegisterAccount)

void RegistrationDialog::OnShow(const GuiPageParameters& parameters) {
  AccountForm::OnShow(parameters);
  GameServer4X::_onUpgradeAccountStatus += {this, &RegistrationDialog::OnUpgradeAccountStatus};
}

void RegistrationDialog::OnHide(const GuiPageParameters& parameters) {
  AccountForm::OnHide(parameters);
  GameServer4X::_onUpgradeAccountStatus -= {this, &RegistrationDialog::OnUpgradeAccountStatus};
}

void RegistrationDialog::OnPasswordChanged() {
  const bool wasInvalid = InvalidRepeatPassword;
  AccountForm::OnPasswordChanged();
  if (!wasInvalid) return;
  InvalidRepeatPassword = true;
  RefreshFormValidation();
}

void RegistrationDialog::RegisterAccount() {
  Processing = true;
  const Server::UpgradeAccount request{.email = *email->text, .password = *password->text};
  GameServer4X::Send(request, {this, [this](int, int status) {
                                 if (IsHandled(status)) return;
                                 ShowMessage(Strings::REGISTRATION_ERROR,
                                             "GuestUpgrade.Status.ConnectionFailure");
                               }});
}

void RegistrationDialog::OnUpgradeAccountStatus(const Server::UpgradeAccountStatus& answer) {
  if (answer.status == 0) return OnRegistered();
  ShowMessage(Strings::REGISTRATION_ERROR, "GuestUpgrade.Status.UnknownError");
}
