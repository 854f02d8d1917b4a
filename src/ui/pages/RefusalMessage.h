#pragma once

/// Where the server has refused what the player did, and nothing better can be said about it.
struct RefusalMessage {
  /// Nothing for the status of an acknowledgement that is no refusal. Requests that are refused
  /// together share one message.
  static void ShowIfRefused(int status);
  /// The same as an AckHandler, where there is nothing else to do:
  ///   GameServer4X::Send(Server::RequestReleaseHero{.playerId = id}, RefusalMessage::OnAnswered);
  static void OnAnswered(int /*messageId*/, int status) { ShowIfRefused(status); }
};
