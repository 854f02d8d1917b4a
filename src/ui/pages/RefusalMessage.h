#pragma once

#include "net/AckHandler.h"

/// Where nothing better can be said about an order of the player's that the server has refused, or
/// whose answer was lost with the line.
struct RefusalMessage {
  /// Nothing for the status of an acknowledgement that is neither, and nothing of what was lost
  /// once the session is over. What goes wrong together shares one message. Where a lost order has
  /// shown its result all the same, ask `IsRefused` first.
  static void ShowIfRefused(int status);
  static void ShowLost();
  /// The same as an AckHandler, where there is nothing else to do:
  ///   GameServer4X::Send(Server::RequestReleaseHero{.playerId = id}, RefusalMessage::OnAnswered);
  static void OnAnswered(int /*messageId*/, int status) { ShowIfRefused(status); }
  /// The same, but of a lost order whose result is there it says nothing.
  static AckHandler Unless(Callback<bool()> isDone);
  /// For an order to stop something: where that was faster and is over, a refusal changes nothing
  /// either.
  static AckHandler UnlessOver(Callback<bool()> isOver);
};
