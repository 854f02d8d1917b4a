#include "events/quests/QuestStateWidget.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "model/quests/QuestSetRules.h"
#include "model/quests/QuestState.h"

MEMBERS(QuestStateWidget, QuestsToClaimCount, IncompleteDailyQuestsCount, UnseenQuestCount)

void QuestStateWidget::OnEnable() {
  Listen(QuestState::QuestStateUpdated, &QuestStateWidget::Refresh);
  Listen(QuestState::QuestMarkedSeen, &QuestStateWidget::Refresh);
  Refresh();
}

void QuestStateWidget::Refresh() {
  const QuestState& state = *QuestState::Instance;
  QuestsToClaimCount = int(state.UnclaimedCompleteQuests.size());
  IncompleteDailyQuestsCount =
      int(std::ranges::count_if(state.IncompleteQuests, [](const Ref<Quest>& quest) {
        return QuestSetRules::IsTimed(quest->Set());
      }));
  UnseenQuestCount = state.CountUnseenQuests();
}
