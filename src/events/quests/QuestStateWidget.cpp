/*
 * Counts the quests of all sets together, those to claim and those unseen, at the start and again
 * whenever the quest state changes or a quest is marked seen.
 */
#include "events/quests/QuestStateWidget.h"

#include "engine/objects/Members.h"
#include "model/quests/QuestState.h"

MEMBERS(QuestStateWidget, QuestsToClaimCount, UnseenQuestCount)

void QuestStateWidget::OnEnable() {
  Listen(QuestState::QuestStateUpdated, &QuestStateWidget::Refresh);
  Listen(QuestState::QuestMarkedSeen, &QuestStateWidget::Refresh);
  Refresh();
}

void QuestStateWidget::Refresh() {
  const QuestState& state = *QuestState::Instance;
  QuestsToClaimCount = int(state.UnclaimedCompleteQuests.size());
  UnseenQuestCount = state.CountUnseenQuests();
}
