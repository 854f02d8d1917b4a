#pragma once

#include "model/quests/Quest.h"

/// For s_dialog_special_quest_complete and s_dialog_castle_level_up: the quest as it was completed.
struct QuestCompleteDialogParameters {
  Ref<::Quest> Quest;
  bool operator==(const QuestCompleteDialogParameters&) const = default;
};
