/*
 * Takes over the server's record of a quest and works out its progress, rewards and rank from it.
 * The constructor and later updates both go through Refresh, so they fill the fields alike. Set,
 * category, priority and rewards come from the definition that QuestID leads to, so it has to
 * exist before the methods that read them are called.
 */
#include "model/quests/Quest.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/QuestDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "protocol/Quests.h"

Quest::Quest(const Server::Quest& record) : QuestID(record.questId) { Refresh(record); }

void Quest::Refresh(const Server::Quest& record) {
  ServerID = record._id;
  Completed = record.completed;
  Claimed = record.claimed;
  Recommended = false;
  // Fraction divides by this.
  Target = std::max(record.target, 1);
  // A completed quest counts as full whatever the record says: a target of 5 with a progress of 3
  // becomes 5 of 5.
  Progress = Completed ? Target : record.progress;
  castleLevel = record.castleLevel;
}

Ref<QuestDefinition> Quest::Definition() const { return GameDefinitions::Quests[QuestID]; }
QuestSets Quest::Set() const { return Definition()->set; }
Ref<QuestCategoryDefinition> Quest::CategoryDefinition() const {
  return GameDefinitions::QuestCategories[Definition()->category];
}
Ref<QuestSetDefinition> Quest::SetDefinition() const { return GameDefinitions::QuestSets[Set()]; }

std::vector<ResourceAmount> Quest::CalculateRewards() const {
  std::vector<ResourceAmount> rewards;
  for (const Server::QuestRewardDefinition& reward : Definition()->rewards) {
    rewards.push_back(RewardAt(castleLevel, reward));
  }
  return rewards;
}

ResourceAmount Quest::RewardAt(int castleLevel, const Server::QuestRewardDefinition& reward) {
  const float scale =
      reward.scaleWithCastleLevel ? GameDefinitions::QuestRewardTiers[castleLevel] : 1;
  const int amount = int(reward.amount);
  int bonus = 0;
  if (reward.type == Resources::HeroXP) {
    const float percent = GameDefinitions::GlobalSettingAsFloat(GlobalSettings::HeroXPBonus);
    // The bonus is rounded before the scaling and is at least 1: 200 at 10 percent gets 20, and a
    // scale of 1.5 turns the 220 into 330.
    if (percent > 0) bonus = std::max(1, ToInt(float(amount) * percent / 100));
  }
  return {reward.type, ToInt(scale * float(amount + bonus))};
}

float Quest::Fraction() const { return std::clamp(float(Progress) / float(Target), 0.0f, 1.0f); }

int Quest::CompareTo(const Quest* other) const {
  auto order = [](auto a, auto b) { return (a > b) - (a < b); };
  if (!other) return -1;
  if (Completed != other->Completed) return Completed ? -1 : 1;
  // The lower priority number comes first.
  if (int byPriority = order(Definition()->priority, other->Definition()->priority)) {
    return byPriority;
  }
  // The operands are swapped, so that the greater fraction comes first.
  if (int byProgress = order(other->Fraction(), Fraction())) return byProgress;
  return order(QuestID, other->QuestID);
}
