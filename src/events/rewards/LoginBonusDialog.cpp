#include "events/rewards/LoginBonusDialog.h"

#include "engine/objects/Members.h"

MEMBERS(LoginBonusDialog, Rewards)

void LoginBonusDialog::OnEnable() {
  Listen(DailyRewardState::_onUpdateDailyRewards, &LoginBonusDialog::OnRewardsUpdated);
  OnRewardsUpdated();
}

void LoginBonusDialog::OnRewardsUpdated() { Rewards = DailyRewardState::Instance->LoginBonus(); }
