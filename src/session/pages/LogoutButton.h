#pragma once

#include <cstdint>

#include "ui/pages/actions/ButtonHandler.h"

namespace Server {
enum class AccountType : std::int32_t;
}

/// Ends the session. The player is signed in again at once, unless his account is a full one or of
/// the given kind: then it is forgotten, and he chooses how to go on.
class LogoutButton : public ButtonHandler {
 public:
  Server::AccountType ResetCredentials;

  LogoutButton();
  void OnClick() override;
};
