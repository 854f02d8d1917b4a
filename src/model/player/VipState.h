#pragma once

#include "engine/language/DateTime.h"
#include "engine/values/Ref.h"

struct VipLevelDefinition;
enum class GlobalSettings : std::int32_t;
namespace Server {
struct VipState;
}

/// The player's VIP membership. It never changes: every push brings another one.
struct VipState {
  /// What the record leaves out is as in the state before it.
  VipState(const Server::VipState& record, const VipState* before);

  std::int32_t Xp = 0;  // within the level
  std::int32_t XpLevel = 1;
  std::int32_t LoginChainLevel = 1;  // days in a row that the player has logged in
  std::int32_t LoginChainProtection = 1;
  std::int32_t RewardLevelAvailable = 1, RewardLevelCollected = 1;
  DateTime EndDate, StartDate, LastLoginDate;
  bool IsNewLevel = false;

  /// For another second at least.
  bool IsVip() const;
  bool MaxLevelReached() const;
  /// More would be of no use.
  int XpToHighestLevel() const;
  Ref<VipLevelDefinition> CurrentLevelDefinition() const;
  /// What the next day's login gives, and for how many days in a row.
  int CalculateDailyLoginXp(int& daysChain) const;
  int CalculateDailyLoginXp() const;

  /// What the local player's level adds to a setting; 0 for who is not VIP.
  static int GetCurrentVIPBonus(GlobalSettings setting);

  /// The level that more experience leads to, and what is missing from there to the next: 0 at the
  /// highest. None where the present level is not defined.
  static Ref<VipLevelDefinition> ProjectVipLevel(int currentLevel, int currentXp, int xpToAdd,
                                                 int& xpToNextLevel);
  static Ref<VipLevelDefinition> ProjectVipLevel(int xpToAdd, int& xpToNextLevel);
};
