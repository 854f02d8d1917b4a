#pragma once

#include "core/DictionaryWithDefault.h"
#include "engine/values/Ref.h"
#include "model/ServerStateBase.h"
#include "model/rewards/DailyReward.h"

namespace Server {
struct UpdateDailyRewards;
}

/// For the dialogs that present one reward.
struct DailyRewardDialogParameters {
  DailyRewards RewardType{};
  bool operator==(const DailyRewardDialogParameters&) const = default;
};

/// What the player gets for being there: the login bonus of his first days, and other rewards.
class DailyRewardState : public ServerStateBase<DailyRewardState> {
 public:
  using List = std::vector<Ref<DailyReward>>;

  DictionaryWithDefault<DailyRewards, Ref<DailyReward>> Rewards;
  static Global<Event<>> _onUpdateDailyRewards;

  /// In the order of their days.
  List SortedRewards() const;
  /// All days of the login bonus, also those that the player doesn't have. The ones before his day
  /// are marked as collected.
  List LoginBonus() const;

  /// One of Rewards, unless its claim is on its way already; `answered` hears the status of the
  /// acknowledgement.
  void ClaimReward(DailyRewards type, Callback<void(int status)> answered = {});

 protected:
  void OnEnable() override;
  void ResetState() override;

 private:
  void OnDailyRewardsUpdated(const Server::UpdateDailyRewards& update);
  void Remove(DailyRewards type);
  Task StartOneTutorial();

  bool isInGame_ = false;
  std::vector<DailyRewards> told_;  // whose tutorials may start
  TaskHandle starting_;
};
