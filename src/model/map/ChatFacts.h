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
  /// Sends it into the room that the player looks at; false where there is none, or no connection.
  static Global<Callback<bool(const Chat::ChatBookmark&)>> Share;
};
