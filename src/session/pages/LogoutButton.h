#pragma once

#include <cstdint>

#include "ui/pages/actions/ButtonHandler.h"

namespace Server {
enum class AccountType : std::int32_t;
}

/// Ends the session. The player is signed in again at once, unless his account is a full one or of
/// the given kind: then it is forgotten, and he chooses how to go on. So does everybody where the
/// button is for another account; a guest's stays on the device until he has one.
class LogoutButton : public ButtonHandler {
 public:
  Server::AccountType ResetCredentials;
  bool forAnotherAccount = false;

  LogoutButton();
  void OnClick() override;
};
