#pragma once

#include <string>

#include "engine/values/Global.h"

/// Has the authentication server send a mail with which the player chooses a new password.
class PasswordResetServer {
 public:
  /// The address that was given last, for whoever asks for it again.
  static Global<std::string> Email;
  /// One request at a time: another does nothing.
  static Global<bool> SendingRequest;

  /// Behind the loading page, for Email. The player hears on the login page what came of it.
  static void AttemptPasswordReset();
};
