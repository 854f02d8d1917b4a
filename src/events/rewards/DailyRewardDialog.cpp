/*
 * Looks up the named reward in DailyRewardState when the dialog is shown, and again by the type of
 * the shown reward after each update or return, closing the dialog once there is none.
 */
#include "events/rewards/DailyRewardDialog.h"

#include "engine/objects/Members.h"
#include "model/rewards/DailyRewardState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"

MEMBERS(DailyRewardDialog, Reward)

void DailyRewardDialog::OnEnable() {
  ListenWhileOpen(DailyRewardState::_onUpdateDailyRewards, &DailyRewardDialog::OnRewardsUpdated);
}

void DailyRewardDialog::OnShow(const GuiPageParameters& parameters) {
  if (const auto* chosen = parameters.As<DailyRewardDialogParameters>()) Show(chosen->RewardType);
}

void DailyRewardDialog::OnRewardsUpdated() {
  // With no reward shown there is no type to look up, so an update changes nothing.
  if (const Ref<DailyReward> shown = Reward) Show(shown->RewardType);
}

void DailyRewardDialog::Show(DailyRewards type) {
  Reward = DailyRewardState::Instance->Rewards[type];
  if (!Reward.Value()) DialogSystem::ClosePages({ParentPage().Identifier()});
}
