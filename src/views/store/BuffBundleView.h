#pragma once

#include "views/store/StoreBundleView.h"

/// An offer of an item that raises a figure of the player's for some time. What he buys here, he
/// uses at once.
class BuffBundleView : public StoreBundleView {
 public:
  Bindable<TimeSpan> SingleDuration, MultipleDuration;  // of one, and of the bulk offer
  Bindable<int> BuffDelta;                              // by how much it raises the figure
  Bindable<bool> IsActive;                              // one that does the same runs
  Bindable<DateTime> ActivationEndTime;                 // until then
  Bindable<bool> IsBlocked;                             // by another buff that runs
  Bindable<bool> IsBlockedBySelfOnly;
  Bindable<std::string> BlockingBuffsString;  // the names of the others
  Bindable<bool> IsVirtual;                   // it stands for several buffs

  void Refresh() override;

 protected:
  void OnEnable() override;
  std::vector<ResourceAmount> ItemsToUse(const StoreBundleOrder& order) const override;

 private:
  void ShowBuff();
  void ShowRunningBuffs();
  Task FollowTime();
};
