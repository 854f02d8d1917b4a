#pragma once

#include <string>

#include "engine/values/Ref.h"
#include "net/NetworkItem.h"

struct DailyRewardDefinition;
enum class DailyRewards : std::int32_t;
namespace Server {
struct DailyReward;
}

/// A reward that the player can have for being there, now or from a certain time on.
class DailyReward : public NetworkItem {
 public:
  /// One that the player does not have.
  explicit DailyReward(DailyRewards type) : RewardType(type) {}
  explicit DailyReward(const Server::DailyReward& record);

  const DailyRewards RewardType;
  std::int64_t EndTime = 0;  // in milliseconds since 1970
  bool CanCollect = false;   // now, as the server says
  bool Collected = false;    // in this session, or a day of the login bonus that is over

  void Refresh(const Server::DailyReward& record);
  Ref<DailyRewardDefinition> Definition() const;
  /// Of the login bonus, from 1; 0 for other rewards.
  int Day() const;
};
