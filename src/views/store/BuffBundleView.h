#pragma once

#include "definitions/EffectDefinitions.h"
#include "views/store/StoreBundleView.h"

/// An offer of an item that raises a figure of the player's for some time.
class BuffBundleView : public StoreBundleView {
 public:
  Bindable<TimeSpan> SingleDuration;  // of one
  Bindable<bool> HasBulk;             // several can be had together
  Bindable<StoreBundleOrder> BulkOrder;
  Bindable<std::string> BulkDuration;               // "5h in all"
  Bindable<std::vector<EffectDefinition>> Effects;  // what it raises, and by how much
  Bindable<bool> IsActive;                          // one that does the same runs
  Bindable<DateTime> ActivationEndTime;             // until then
  Bindable<bool> IsBlocked;                         // by another buff that runs
  Bindable<bool> IsBlockedBySelfOnly;
  Bindable<std::string> BlockingBuffsString;  // the names of the others

  void Refresh() override;
  bool IsBuff() const;

 protected:
  void OnEnable() override;
  void RefreshStock() override;

 private:
  void ShowBuff();
  void ShowRunningBuffs();
  Task FollowTime();
};
