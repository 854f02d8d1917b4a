#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/objects/SceneEvent.h"
#include "model/rewards/DailyReward.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

class ScrollRectSnap;

/// A reward for being there: what it is, and whether the player can have it.
class DailyRewardView : public NetworkItemView<ItemView<Ref<DailyReward>>> {
 public:
  Bindable<DailyRewards> RewardType;
  Bindable<int> Day;
  Bindable<std::int64_t> EndTime;  // in milliseconds since 1970
  Bindable<bool> CanCollect, Collected;
  Bindable<bool> ShowTimer;  // EndTime is still to come
  Bindable<std::vector<ResourceAmount>> RewardResources;
  SceneEvent<> onClaimed;  ///< the player has it; its page is about to close

  void Refresh() override;
  /// Closes the dialog that the player is in once he has it.
  void ClaimReward();
  /// The page that presents this reward.
  void ShowRewardDialog();

 protected:
  void OnEnable() override;
};

class DailyRewardListView : public DynamicListView<DailyRewardView> {
 public:
  bool AutoPopulate = false;  ///< it shows all rewards that the player has, by their days
  /// Comes to rest on the first one that the player has not collected.
  Handle<ScrollRectSnap> scrollRectSnap;

 protected:
  void OnEnable() override;

 private:
  void ShowRewards();
  void SnapToLevel();
};
