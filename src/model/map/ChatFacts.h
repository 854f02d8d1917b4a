#pragma once

#include <string>

#include "engine/values/Callback.h"
#include "engine/values/Global.h"

namespace Chat {
struct ChatBookmark;
}

/// What bookmarks ask of the chat, which fills it in.
struct ChatFacts {
  static Global<Callback<void(const std::string& roomId)>> JoinRoom;
  /// Sends it into that room, without an id into the one that the player looks at. False where he
  /// is in none, or has no connection.
  static Global<Callback<bool(const Chat::ChatBookmark&, const std::string& roomId)>> Share;
  /// Whether it would now.
  static Global<Callback<bool(const std::string& roomId)>> CanShare;
};
