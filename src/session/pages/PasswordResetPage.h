#pragma once

#include "ui/pages/GuiPageContent.h"

class InputField;

/// Asks for the address to which the authentication server shall send a mail for a new password.
class PasswordResetPage : public GuiPageContent {
 public:
  Handle<InputField> email;  // the scene sets it

  void AttemptResetPassword();

 protected:
  void OnShow(const GuiPageParameters&) override;
};
