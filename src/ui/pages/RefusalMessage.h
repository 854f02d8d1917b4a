#pragma once

/// Where the server has refused what the player did, and nothing better can be said about it.
struct RefusalMessage {
  /// Nothing for the status of an acknowledgement that is no refusal.
  static void ShowIfRefused(int status);
};
