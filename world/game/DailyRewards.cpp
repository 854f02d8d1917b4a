// Rewards for being there: a day of the login bonus after the other, and others that come back.
#include <algorithm>

#include "enums/Stats.h"
#include "protocol/Definitions.h"
#include "protocol/Rewards.h"
#include "world/game/Progress.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Server::DailyReward;
using Server::DailyRewardDefinition;

constexpr std::int64_t kHour = 3'600'000;

// A reward waits for its endTime, is made collectable by the timer that ComeInTime sets, and
// starts waiting again once Claim has paid it out. The login bonus takes up one element of all_,
// which changes its type from day to day.
class Rewards {
 public:
  explicit Rewards(LocalWorld& world)
      : world_(world),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions").dailyRewards),
        all_(world.Read<Server::UpdateDailyRewards>("daily_rewards").rewards) {
    for (DailyReward& reward : all_) {
      reward.endTime += LocalWorld::Now();  // the file counts from the world's beginning
      // What can be collected already needs no timer and waits for Claim.
      if (!reward.canBeCollected) ComeInTime(reward);
    }
  }

  void TellAll(Client& client) const { client.Push(Server::UpdateDailyRewards{.rewards = all_}); }

  void Claim(Client& client, const Server::ClaimDailyReward& request) {
    const auto reward = std::ranges::find(all_, request.rewardType, &DailyReward::rewardType);
    if (reward == all_.end() || !reward->canBeCollected) throw std::runtime_error("not now");
    const DailyRewardDefinition& definition =
        At(&DailyRewardDefinition::rewardType, reward->rewardType);
    world_.Shared<Stock>().Give(definition.rewards);
    world_.Shared<Stock>().Push(client);
    world_.Shared<Progress>().Count(Stats::CityRewardsCollected);

    Server::UpdateDailyRewards update;
    // A day above 0 belongs to the login bonus. Its entry goes on under another type, so the
    // client has to drop the old one.
    if (definition.day > 0) {
      update.removedRewards = {reward->rewardType};
      reward->rewardType = DayAfter(definition.day);
    }
    reward->canBeCollected = false;
    // A login day follows after 24 hours, other rewards after 4, which is 14,400,000 ms. Type and
    // endTime must both be set before ComeInTime reads them.
    reward->endTime = LocalWorld::Now() + (definition.day > 0 ? 24 : 4) * kHour;
    ComeInTime(*reward);
    update.rewards = {*reward};
    client.Push(update);
  }

 private:
  template <class Key>
  const DailyRewardDefinition& At(Key DailyRewardDefinition::*key, Key value) const {
    const auto found = std::ranges::find(definitions_, value, key);
    return found == definitions_.end() ? throw std::runtime_error("no such reward") : *found;
  }
  /// After the last day it begins anew.
  DailyRewards DayAfter(std::int32_t day) const {
    // With 7 as the last day, 3 % 7 + 1 gives 4, and 7 % 7 + 1 gives 1.
    const auto last = std::ranges::max(definitions_, {}, &DailyRewardDefinition::day).day;
    return At(&DailyRewardDefinition::day, day % last + 1).rewardType;
  }

  void ComeInTime(const DailyReward& reward) {
    world_.game.After(std::chrono::milliseconds(reward.endTime - LocalWorld::Now()),
                      [this, type = reward.rewardType] {
                        // The timer holds the type and looks the entry up anew, so the type must
                        // still be in all_ when it fires.
                        DailyReward& due = *std::ranges::find(all_, type, &DailyReward::rewardType);
                        due.canBeCollected = true;
                        world_.game.Tell(Server::UpdateDailyRewards{.rewards = {due}});
                      });
  }

  LocalWorld& world_;
  const std::vector<DailyRewardDefinition> definitions_;
  std::vector<DailyReward> all_;
};

const LocalWorld::Answers rewards([](LocalWorld& world) {
  // The handlers share ownership, which keeps the object alive for timers that hold a bare this.
  const auto rewards = std::make_shared<Rewards>(world);
  world.initialState.push_back(std::bind_front(&Rewards::TellAll, rewards));
  world.game.On<Server::ClaimDailyReward>(std::bind_front(&Rewards::Claim, rewards));
});

}  // namespace
