/*
 * Builds bookmarks from two sources, the server's records and those shared in chat, and turns
 * absent texts into empty ones.
 */
#include "model/map/BookmarkData.h"

#include "engine/language/Format.h"
#include "engine/language/Random.h"
#include "protocol/Bookmarks.h"
#include "protocol/Chat.h"

namespace {

/// So many hexadecimal digits.
std::string Digits(int count) {
  std::string digits;
  while (int(digits.size()) < count) digits += "0123456789abcdef"[Random::Range(0, 16)];
  return digits;
}

}  // namespace

BookmarkData BookmarkData::Of(const Server::Bookmark& record) {
  return {.type = record.type,
          .bookmarkId = record.bookmarkId.value_or(""),
          .bookmarkName = record.bookmarkName.value_or(""),
          .playerId = record.playerId.value_or(""),
          .data = record.data.value_or("")};
}

BookmarkData BookmarkData::Of(const Chat::ChatBookmark& shared, const std::string& sender) {
  // The id has 32 random digits in groups of 8, 4, 4, 4 and 12, joined by "z", 36 characters in
  // all. Two conversions of the same shared bookmark therefore practically never compare equal.
  return {.type = shared.dataType,
          .bookmarkId =
              Format("{0}z{1}z{2}z{3}z{4}", Digits(8), Digits(4), Digits(4), Digits(4), Digits(12)),
          .bookmarkName = shared.name.value_or(""),
          .playerId = sender,
          .data = shared.data.value_or("")};
}
