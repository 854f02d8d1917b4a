/*
 * Turns one quest set into bindable values: its texts, its timer, what it requires and how many
 * quests wait in it. Refresh works them all out anew when the quests or the player change. The
 * selection runs both ways: ViewSet asks the surrounding QuestPage for a set, and the page's
 * CurrentSet tells the view whether it is the one shown.
 */
#include "events/quests/QuestSetView.h"

#include <algorithm>

#include "events/quests/QuestPage.h"
#include "model/player/PlayerState.h"
#include "model/quests/QuestSetRules.h"
#include "model/quests/QuestState.h"

MEMBERS(QuestSetView, Set, IsTimed, NextRefreshTime, IsVipRequired, IsAllianceRequired,
        IsAllowedToCollect, QuestsToClaimCount, UnseenQuestCount, IsSelected, ViewSet)
LIST(QuestSetListView, QuestSetView)

void QuestSetView::OnEnable() {
  ItemView::OnEnable();
  Listen(QuestState::QuestStateUpdated, &QuestSetView::Refresh);
  Listen(QuestState::QuestMarkedSeen, [this](const Ref<Quest>& quest) {
    // A quest of another set leaves these counts as they are.
    if (quest->Set() == Set) Refresh();
  });
  // Some rewards are for VIPs, or for members of an alliance.
  Listen(PlayerState::_onVipStateUpdated, &QuestSetView::Refresh);
  Listen(PlayerState::_onUpdateMe, &QuestSetView::Refresh);
  if (const auto page = Object().GetInParents<QuestPage>()) {
    // No more than that: the heading gets its next set by the same change, maybe in the middle of
    // it.
    Listen(page->CurrentSet, [this, page] { IsSelected = page->CurrentSet == Item(); });
  }
}

void QuestSetView::Refresh() {
  ItemView::Refresh();
  const Ref<QuestSetDefinition>& definition = Item();
  if (!definition) return;
  const QuestSets set = definition->questSet;
  PopulateLabels(definition->Labels);
  PopulateImages(definition->Images);
  // Has to be set before CountIn is called below, which compares the quests with Set and not with
  // the item.
  Set = set;
  IsTimed = QuestSetRules::IsTimed(set);
  NextRefreshTime = QuestSetRules::GetNextRefreshTime(*definition);
  IsVipRequired = set == QuestSets::Vip;
  IsAllianceRequired = set == QuestSets::Alliance;
  IsAllowedToCollect = QuestSetRules::AllowedToCollect(set);
  const QuestState& state = *QuestState::Instance;
  QuestsToClaimCount = CountIn(state.UnclaimedCompleteQuests);
  UnseenQuestCount = state.CountUnseenQuests(set);
  const auto page = Object().GetInParents<QuestPage>();
  IsSelected = page && page->CurrentSet == definition;
}

int QuestSetView::CountIn(const std::vector<Ref<Quest>>& quests) const {
  return int(std::ranges::count(quests, *Set, [](const Ref<Quest>& one) { return one->Set(); }));
}

void QuestSetView::ViewSet(bool isChosen) {
  const auto page = Object().GetInParents<QuestPage>();
  // A tab that is switched off asks for nothing, nor does one that is already shown; otherwise the
  // page would mark its quests as seen and jump back to the first.
  if (page && isChosen && !IsSelected) page->SelectSet(Set);
}
