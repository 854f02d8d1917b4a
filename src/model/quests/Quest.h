#pragma once

#include <string>
#include <vector>

#include "definitions/ResourceAmount.h"
#include "engine/values/Ref.h"
#include "net/NetworkItem.h"

struct QuestCategoryDefinition;
struct QuestDefinition;
struct QuestSetDefinition;
enum class QuestSets : std::int32_t;
enum class Quests : std::int32_t;
namespace Server {
struct Quest;
struct QuestRewardDefinition;
}  // namespace Server

/// One of the player's quests, as the server told of it last.
class Quest : public NetworkItem {
 public:
  explicit Quest(const Server::Quest& record);

  const Quests QuestID;
  std::string ServerID;  // of this quest; QuestID says what kind it is
  bool Completed = false, Claimed = false;
  bool Recommended = false;      // QuestState sets it
  int Target = 1, Progress = 0;  // Target is at least 1
  int castleLevel = 0;           // by which the rewards are worked out

  void Refresh(const Server::Quest& record);
  bool IsSameThing(const Quest& other) const { return ServerID == other.ServerID; }

  Ref<QuestDefinition> Definition() const;
  QuestSets Set() const;
  // These are missing where the server has not defined them.
  Ref<QuestCategoryDefinition> CategoryDefinition() const;
  Ref<QuestSetDefinition> SetDefinition() const;

  /// In the order of the definition.
  std::vector<ResourceAmount> CalculateRewards() const;
  /// What a quest's reward comes to at that level of the castle.
  static ResourceAmount RewardAt(int castleLevel, const Server::QuestRewardDefinition& reward);

  /// How far the player is, from 0 to 1.
  float Fraction() const;
  /// Completed ones first, then by priority, then those that are nearly done.
  int CompareTo(const Quest* other) const;
};
