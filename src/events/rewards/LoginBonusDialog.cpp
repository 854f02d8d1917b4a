/*
 * Takes the login bonus from DailyRewardState whenever it is shown or updated, and allows
 * collecting if at least one of its rewards can be.
 */
#include "events/rewards/LoginBonusDialog.h"

#include <algorithm>

#include "engine/objects/Members.h"

MEMBERS(LoginBonusDialog, Rewards, CanCollect)

void LoginBonusDialog::OnEnable() {
  ListenWhileOpen(DailyRewardState::_onUpdateDailyRewards, &LoginBonusDialog::ShowRewards);
}

void LoginBonusDialog::ShowRewards() {
  Rewards = DailyRewardState::Instance->LoginBonus();
  CanCollect = std::ranges::any_of(
      *Rewards, [](const Ref<DailyReward>& reward) { return reward->CanCollect; });
}
