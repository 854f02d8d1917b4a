/*
 * Copies the end time and the collectable flag from each record, while RewardType stays fixed and
 * Collected untouched.
 */
#include "model/rewards/DailyReward.h"

#include "definitions/GameDefinitions.h"
#include "definitions/RewardDefinitions.h"
#include "protocol/Rewards.h"

DailyReward::DailyReward(const Server::DailyReward& record) : RewardType(record.rewardType) {
  Refresh(record);
}

void DailyReward::Refresh(const Server::DailyReward& record) {
  EndTime = record.endTime;
  CanCollect = record.canBeCollected;
}

Ref<DailyRewardDefinition> DailyReward::Definition() const {
  return GameDefinitions::DailyRewards[RewardType];
}

int DailyReward::Day() const {
  const Ref<DailyRewardDefinition> definition = Definition();
  // A missing definition gives 0, the same as a reward outside the login bonus.
  return definition ? definition->day : 0;
}
