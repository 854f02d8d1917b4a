#pragma once

#include "model/rewards/DailyRewardState.h"
#include "ui/pages/GuiPageContent.h"

/// The days of the login bonus, and the one that the player is at.
class LoginBonusDialog : public GuiPageContent {
 public:
  Bindable<DailyRewardState::List> Rewards;
  Bindable<bool> CanCollect;  // today's

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override { ShowRewards(); }

 private:
  void ShowRewards();
};
