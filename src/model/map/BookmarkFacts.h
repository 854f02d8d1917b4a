#pragma once

#include <string>

#include "engine/values/Callback.h"
#include "engine/values/Global.h"

enum class CityTiles : std::int32_t;
enum class Entities : std::int32_t;
namespace Chat {
struct ChatBookmark;
}

/// For s_menu_city_map: the building slot to select.
struct CityPageParameters {
  CityTiles SelectedTile{};
  bool operator==(const CityPageParameters&) const = default;
};

/// What bookmarks ask of the city, the cards and the chat, which fill it in.
struct BookmarkFacts {
  /// In the open city.
  static Global<Callback<void(CityTiles)>> SelectCityTile;
  static Global<Callback<void(Entities skill)>> ShowSkill;
  static Global<Callback<void(const std::string& roomId)>> JoinChatRoom;
  /// Sends it into the room that the player looks at, if there is one.
  static Global<Callback<void(const Chat::ChatBookmark&)>> ShareInChat;
};
