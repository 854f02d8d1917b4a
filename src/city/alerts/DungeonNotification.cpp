/*
 * Counts the subjects whose heroes the player can capture or sacrifice now, and shows zero during
 * a cooldown or while the player has no hero.
 */
#include "city/alerts/DungeonNotification.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "model/heroes/Captivity.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"

MEMBERS(DungeonNotification, NumPlayerActions)

namespace {

bool CanActOn(const std::string& playerId) {
  const Ref<Player> subject = PlayerState::GetPlayer(playerId, true);
  if (!subject || !subject->HeroInfo) return false;  // known later
  // A subject counts once, even if both are possible.
  return Captivity::CanCapture(*subject->HeroInfo) || Captivity::CanSacrifice(*subject->HeroInfo);
}

}  // namespace

void DungeonNotification::Refresh() {
  const Ref<HeroInfo> hero = PlayerState::me->HeroInfo;
  const bool isQuiet = !hero || CooldownActive();
  NumPlayerActions = isQuiet ? 0 : int(std::ranges::count_if(hero->Subjects, &CanActOn));
}

void DungeonNotification::OnEnable() {
  CityMarker::OnEnable();
  // Subjects not yet known are skipped in the count, and an update of the player state has them
  // counted anew.
  Listen(PlayerState::_onUpdatePlayerState, &DungeonNotification::Refresh);
}
