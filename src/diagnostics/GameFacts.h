#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/values/Callback.h"
#include "engine/values/Global.h"

enum class GuiPageIdentifier : std::int32_t;

/// What logs and metrics tell of the game, asked from the rooms that know it. They fill these in;
/// until then nobody is logged in and no page is open.
struct GameFacts {
  template <class Fact>
  using Asked = Global<Callback<Fact()>>;

  /// Nothing while the local player is not known.
  static Asked<std::optional<std::string>> LocalPlayerId;
  static Asked<int> LocalPlayersGold;

  /// None where no page is open.
  static Asked<GuiPageIdentifier> OpenMenuPage, OpenDialogPage;

  /// The address that was used last; nothing before the first connection.
  static Asked<std::optional<std::string>> AuthServer, GameServer, ChatServer;

  static Asked<int> MapTiles, MapChunks;
  /// How full the pools of the map are; nothing while there are none.
  static Asked<std::optional<std::string>> MapPools;
};
