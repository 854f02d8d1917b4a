#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class DailyReward;
enum class DailyRewards : std::int32_t;

/// Presents the reward that its DailyRewardDialogParameters name, until the player has it no more.
class DailyRewardDialog : public GuiPageContent {
 public:
  Bindable<Ref<DailyReward>> Reward;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override { OnRewardsUpdated(); }
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void OnRewardsUpdated();
  /// Closes the dialog where the player doesn't have it any more.
  void Show(DailyRewards type);
};
