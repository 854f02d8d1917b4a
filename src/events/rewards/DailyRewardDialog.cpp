#include "events/rewards/DailyRewardDialog.h"

#include "engine/objects/Members.h"
#include "model/rewards/DailyRewardState.h"

MEMBERS(DailyRewardDialog, Reward)

void DailyRewardDialog::OnEnable() {
  Listen(DailyRewardState::_onUpdateDailyRewards, &DailyRewardDialog::OnRewardsUpdated);
}

void DailyRewardDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* chosen = parameters.As<DailyRewardDialogParameters>();
  if (chosen) Reward = DailyRewardState::Instance->Rewards[chosen->RewardType];
}

void DailyRewardDialog::OnRewardsUpdated() {
  const Ref<DailyReward>& shown = Reward.Value();
  if (shown) Reward = DailyRewardState::Instance->Rewards[shown->RewardType];
}
