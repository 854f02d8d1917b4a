#pragma once

#include <string>

/// For s_menu_chat_messenger: opens the private conversation with a player.
struct MessengerPageParameters {
  std::string PlayerName;  ///< his own, exactly as it is written: the chat knows no imposed one
  bool operator==(const MessengerPageParameters&) const = default;

  /// Leads the player there from wherever he is. Nothing stays open over the chat.
  void Show() const;
};
