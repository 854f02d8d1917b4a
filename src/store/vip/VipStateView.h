#pragma once

#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

struct VipLevelDefinition;

/// The player's VIP membership: his level, how far the next one is, and how long he stays VIP.
class VipStateView : public Component {
 public:
  Bindable<int> Xp, XpLevel, XpToNextLevel;
  Bindable<float> XpLevelProportion;  ///< of the way to the next level, from 0 to 1
  Bindable<bool> MaxLevelReached;
  Bindable<Ref<VipLevelDefinition>> CurrentLevelDefinition;
  Bindable<bool> IsVip;
  Bindable<DateTime> StartDate, EndDate;
  Bindable<int> DailyXp, DailyXpChain;  ///< what the next day's login gives, and which one it is

  void Refresh();

 protected:
  void OnEnable() override;

 private:
  void CheckTime();
};
