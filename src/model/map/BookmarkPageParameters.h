#pragma once

#include <string>

/// For s_dialog_chat_bookmark: the chat room in which the player shares a bookmark.
struct BookmarkPageParameters {
  std::string ChatRoomId;
  bool operator==(const BookmarkPageParameters&) const = default;
};
