#pragma once

#include "diagnostics/native/FacebookPlugin.h"

/// Signing in with the social network, for an account that exists or for the player's own. While
/// the network's screen lies over the game, the connection to the game server is left as it is.
class SocialState {
 public:
  using Cancelled = FacebookPlugin::Cancelled;

  /// With an expected user nobody else will do. The manager then has the user's id and token; a
  /// failure leaves it what it had.
  static void FacebookLogin(const std::string& expectedUserId, Callback<void()> onSuccess,
                            Cancelled onCancel);
  /// Links the player's account with one that he chooses.
  static void FacebookUpgradeAccount(Callback<void()> onSuccess, Cancelled onCancel);
  static void FacebookLogout();
};
