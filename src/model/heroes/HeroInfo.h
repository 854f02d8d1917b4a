#pragma once

#include <string>
#include <vector>

#include "engine/language/DateTime.h"
#include "engine/values/Handle.h"

class Player;
enum class HeroAvatars : std::int32_t;
enum class HeroStates : std::int32_t;
namespace Server {
struct HeroInfo;
}

/// A player's hero as the server told of it last.
struct HeroInfo {
  /// Without a record a hero at the beginning; without a player one whose experience is not known.
  HeroInfo(const Server::HeroInfo* record, Player* player);

  std::int32_t HeroLevel = 1;
  std::int32_t NextHeroLevel = 2;  // the same as HeroLevel at the highest one
  bool IsMaxHeroLevel = false;
  HeroAvatars HeroAvatar;  // Default until the player has chosen one
  HeroStates HeroState;
  DateTime LastStateChange;
  std::string Conqueror;              // who subjugated the player; empty for nobody
  std::string Sacrificer;             // who sacrificed the hero
  std::vector<std::string> Subjects;  // whom the player subjugated
  std::vector<std::string> Captives;  // those whose heroes he holds
  std::int32_t CastleLevel = 1;
  Handle<Player> HeroPlayer;

  /// From 0 at the present level to 1 at the next; beyond that until the server raises the level.
  float ProgressToNextHeroLevel() const;
  int XPToNextHeroLevel() const;
};
