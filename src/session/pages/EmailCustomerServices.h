#pragma once

#include "ui/pages/actions/ButtonHandler.h"

/// Opens a mail to customer service that says already what they will ask: who the player is, where
/// he plays, and on what.
class EmailCustomerServices : public ButtonHandler {
 public:
  static std::string GetEmailString();

  void SendEmail() { OnClick(); }
  void OnClick() override;
};
