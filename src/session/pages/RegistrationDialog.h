#pragma once

#include "session/pages/AccountForm.h"

/// The short way to give a guest's account an e-mail address.
class RegistrationDialog : public AccountForm {
 public:
  /// What was typed again counts for the password of that moment.
  void OnPasswordChanged() override;
  void RegisterAccount();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters&) override;
};
