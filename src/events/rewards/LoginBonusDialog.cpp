#include "events/rewards/LoginBonusDialog.h"

#include "engine/objects/Members.h"

MEMBERS(LoginBonusDialog, Rewards)

void LoginBonusDialog::OnEnable() {
  ListenWhileOpen(DailyRewardState::_onUpdateDailyRewards, &LoginBonusDialog::ShowRewards);
}

void LoginBonusDialog::ShowRewards() { Rewards = DailyRewardState::Instance->LoginBonus(); }
