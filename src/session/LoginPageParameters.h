#pragma once

#include "texts/OptionallyLocalisedString.h"

/// For s_menu_login_page: what the player is to hear there, an error as a rule.
struct LoginPageParameters {
  OptionallyLocalisedString LoginTitle, LoginMessage;

  /// Every message is one of its own.
  bool operator==(const LoginPageParameters&) const { return false; }
};
