/*
 * Builds the VIP membership from server records and works out levels, experience and login rewards
 * from the definitions in VipLevels. A new state starts as a copy of the one before, if there is
 * one, and the record then overwrites what it contains. A level's xp is what it takes to get from
 * that level to the next, which XpToHighestLevel and ProjectVipLevel both count on; the top level
 * is the one without a successor.
 */
#include "model/player/VipState.h"

#include <algorithm>
#include <cmath>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/RewardDefinitions.h"
#include "engine/language/Numbers.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "protocol/Vip.h"

namespace {

// 0 or less means that the record left the value out, so a record can't set it back to 0.
void TakeIfSet(std::int32_t& value, std::int32_t sent) {
  if (sent > 0) value = sent;
}
void TakeIfSet(DateTime& value, std::int64_t sent) {
  if (sent > 0) value = TimeUtils::FromUnixTime(sent);
}

}  // namespace

VipState::VipState(const Server::VipState& record, const VipState* before) {
  if (before) *this = *before;
  Xp = record.xp;
  TakeIfSet(XpLevel, record.xpLevel);
  TakeIfSet(LoginChainLevel, record.loginChainLevel);
  TakeIfSet(LoginChainProtection, record.loginChainProtection);
  TakeIfSet(RewardLevelAvailable, record.rewardLevelAvailable);
  TakeIfSet(RewardLevelCollected, record.rewardLevelCollected);
  TakeIfSet(EndDate, record.endDate);
  TakeIfSet(StartDate, record.startDate);
  TakeIfSet(LastLoginDate, record.lastLoginDate);
  IsNewLevel = record.isNewLevel;
}

bool VipState::IsVip() const {
  return EndDate - ServerTime::CurrentTime() >= TimeSpan::FromSeconds(1);
}

bool VipState::MaxLevelReached() const {
  return !GameDefinitions::VipLevels.ContainsKey(XpLevel + 1);
}

int VipState::XpToHighestLevel() const {
  // Starts below 0 by what the level already has: with Xp 30 and levels of 100 and 200 before the
  // top, 270 are left. The sum has 64 bits so that it is clamped rather than overflowing an int.
  std::int64_t left = -Xp;
  for (int level = XpLevel; GameDefinitions::VipLevels.ContainsKey(level + 1); ++level) {
    const Ref<VipLevelDefinition> definition = GameDefinitions::VipLevels[level];
    left += definition ? definition->xp : 0;
  }
  return int(std::clamp<std::int64_t>(left, 0, INT32_MAX));
}

Ref<VipLevelDefinition> VipState::CurrentLevelDefinition() const {
  return GameDefinitions::VipLevels[XpLevel];
}

int VipState::CalculateDailyLoginXp(int& daysChain) const {
  daysChain = 0;
  const Ref<VipLevelDefinition> level = CurrentLevelDefinition();
  if (!level) return 0;
  const float days = std::min(float(LoginChainLevel), float(level->loginChainMaxDays));
  // The first day adds nothing. With a multiplier of 0.25, day 3 adds 0.5, so 100 daily XP become
  // 150 if the maximum allows it.
  const float extra =
      std::min(level->loginChainMaxMultiplier, level->loginChainMultiplier * (days - 1));
  daysChain = ToInt(days);
  return FloorToInt((1 + extra) * float(level->dailyXp));
}

int VipState::CalculateDailyLoginXp() const {
  int daysChain;
  return CalculateDailyLoginXp(daysChain);
}

int VipState::GetCurrentVIPBonus(GlobalSettings setting) {
  const Ref<Player>& me = PlayerState::me;
  if (!me || !me->IsVip) return 0;
  const Ref<VipLevelDefinition> level = GameDefinitions::VipLevels[me->VipLevel];
  int bonus = 0;
  for (std::size_t i = 0; level && i < level->Effects.size(); ++i) {
    if (level->Effects[i].settingType == setting) bonus += level->Effects[i].delta;
  }
  return bonus;
}

Ref<VipLevelDefinition> VipState::ProjectVipLevel(int currentLevel, int currentXp, int xpToAdd,
                                                  int& xpToNextLevel) {
  xpToNextLevel = 0;
  Ref<VipLevelDefinition> level = GameDefinitions::VipLevels[currentLevel];
  if (!level) return {};
  xpToNextLevel = std::max(0, level->xp - currentXp);
  while (const Ref<VipLevelDefinition> next = GameDefinitions::VipLevels[level->level + 1]) {
    // With 30 of 100 XP and 100 to add, 70 reach the next level and 30 remain; if that one needs
    // 200, 170 are missing. Reaching the threshold exactly counts as the next level.
    if (xpToAdd < 1 || xpToAdd < xpToNextLevel) {
      xpToNextLevel -= std::max(0, xpToAdd);
      return level;
    }
    xpToAdd -= xpToNextLevel;
    xpToNextLevel = next->xp;
    level = next;
  }
  xpToNextLevel = 0;
  return level;
}

Ref<VipLevelDefinition> VipState::ProjectVipLevel(int xpToAdd, int& xpToNextLevel) {
  const Ref<Player>& me = PlayerState::me;
  const int xp = me && me->VipState ? me->VipState->Xp : 0;
  return ProjectVipLevel(me ? me->VipLevel : 0, xp, xpToAdd, xpToNextLevel);
}
