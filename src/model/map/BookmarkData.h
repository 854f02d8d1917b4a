#pragma once

#include <cstdint>
#include <string>

enum class BookmarkTypes : std::int32_t;
namespace Chat {
struct ChatBookmark;
}
namespace Server {
struct Bookmark;
}

/// A place or thing that a player keeps, or shows to others.
struct BookmarkData {
  BookmarkTypes type{};
  std::string bookmarkId{};
  std::string bookmarkName{};  ///< given by the player
  std::string playerId{};      ///< who keeps it, or who sent it
  std::string data{};          ///< what it leads to, see BookmarkDataType

  static BookmarkData Of(const Server::Bookmark& record);
  /// With a new id each time: the chat has none.
  static BookmarkData Of(const Chat::ChatBookmark& shared, const std::string& sender);

  bool operator==(const BookmarkData&) const = default;
};
