#pragma once

#include "engine/language/DateTime.h"

struct QuestSetDefinition;
enum class QuestSets : std::int32_t;

/// What holds for whole sets of quests.
struct QuestSetRules {
  /// The server renews it after a time.
  static bool IsTimed(QuestSets set);
  /// By the server's clock. It counts from midnight where the player is, and each player has a
  /// delay of his own. The first of all times for a set that is never renewed.
  static DateTime GetNextRefreshTime(const QuestSetDefinition& set);
  /// The player may have the rewards: some are for VIPs or for members of an alliance only.
  static bool AllowedToCollect(QuestSets set);
};
