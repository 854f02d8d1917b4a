#pragma once

#include "definitions/RewardDefinitions.h"
#include "ui/lists/DynamicListView.h"

class ScrollRectSnap;

/// One VIP level: what it takes, and what it gives while the player has it.
class VipLevelView : public ItemView<Ref<VipLevelDefinition>> {
 public:
  Bindable<int> Level, Xp;
  Bindable<bool> IsCurrentLevel;
  Bindable<std::vector<EffectDefinition>> Effects;

  void Refresh() override;

 protected:
  void OnEnable() override;
};

/// All levels side by side, beside a ScrollRectSnap. It opens at the player's next one, and follows
/// him when he rises meanwhile.
class VipLevelsListView : public DynamicListView<VipLevelView> {
 protected:
  void OnEnable() override;

 private:
  int PlaceOfNextLevel() const;
};
