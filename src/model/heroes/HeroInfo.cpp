/*
 * Turns the server's hero record into plain values and measures experience against the level
 * definitions. The constructor copies the record once; the two progress methods read the player's
 * current HeroXP at each call.
 */
#include "model/heroes/HeroInfo.h"

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "enums/HeroAvatars.h"
#include "enums/HeroStates.h"
#include "enums/Resources.h"
#include "model/player/Player.h"

namespace {

int XPFor(int level) {
  const Ref<HeroLevelDefinition> definition = GameDefinitions::HeroLevels[level];
  return definition ? definition->xpRequired : 0;
}

int XPOf(const Player& player) { return player.GetResourceCurrentAmount(Resources::HeroXP); }

}  // namespace

HeroInfo::HeroInfo(const Server::HeroInfo* record, Player* player)
    : HeroAvatar(HeroAvatars::Default),
      HeroState(HeroStates::Free),
      LastStateChange(TimeUtils::Epoch),
      HeroPlayer(player) {
  // The defaults of the members then stand: level 1, with 2 as the next.
  if (!record) return;
  HeroLevel = record->heroLevel;
  // The highest level is the one whose successor has no definition.
  IsMaxHeroLevel = !GameDefinitions::HeroLevels.ContainsKey(HeroLevel + 1);
  NextHeroLevel = IsMaxHeroLevel ? HeroLevel : HeroLevel + 1;
  // A zero value means that the record names none, so the default set above stays.
  if (record->heroAvatar != HeroAvatars()) HeroAvatar = record->heroAvatar;
  if (record->heroState != HeroStates()) HeroState = record->heroState;
  LastStateChange = TimeUtils::FromUnixTime(record->lastStateChange);
  Conqueror = record->conqueror;
  Sacrificer = record->sacrificer;
  Subjects = record->subjects;
  Captives = record->captives;
  CastleLevel = record->castleLevel;
}

float HeroInfo::ProgressToNextHeroLevel() const {
  if (!HeroPlayer) return 0;
  if (!GameDefinitions::HeroLevels.ContainsKey(HeroLevel + 1)) return 1;
  const int base = XPFor(HeroLevel), next = XPFor(HeroLevel + 1);
  // With 100 XP for this level, 300 for the next and 150 owned, this gives 50 / 200 = 0.25. Equal
  // thresholds would divide by zero and count as complete.
  return next == base ? 1 : float(XPOf(*HeroPlayer) - base) / float(next - base);
}

int HeroInfo::XPToNextHeroLevel() const {
  if (!HeroPlayer || !GameDefinitions::HeroLevels.ContainsKey(HeroLevel + 1)) return 0;
  // Goes below zero once the player has more than the next level needs: 300 - 320 = -20.
  return XPFor(HeroLevel + 1) - XPOf(*HeroPlayer);
}
