#pragma once

#include "enums/QuestSets.h"

/// For s_dialog_quests: the set that it shows first.
struct QuestPageParameters {
  QuestSets Set = QuestSets::Tharnum;
  bool operator==(const QuestPageParameters&) const = default;
};
