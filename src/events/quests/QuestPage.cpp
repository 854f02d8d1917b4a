/*
 * Shows the unclaimed quests of one set and keeps one of them selected. Opening the page and
 * choosing a tab both end in Show, which stores the set, filters the quests and selects the first.
 * Seen marks are written for the selected quest, and for the whole set when the player leaves it.
 */
#include "events/quests/QuestPage.h"

#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "events/quests/QuestSetView.h"
#include "model/quests/QuestPageParameters.h"
#include "model/quests/QuestState.h"
#include "saving/PropertyStore.h"
#include "views/quests/QuestView.h"

MEMBERS(QuestPage, sets, quests, Quests, CurrentSet, SelectedQuest, SelectQuest)

void QuestPage::OnEnable() {
  ListenWhileOpen(QuestState::QuestStateUpdated, &QuestPage::Refresh);
  // SelectQuest marks the views that are there, so the selection is made again once the list has
  // refreshed.
  Listen(quests->RefreshHandlers, &QuestPage::SelectFirst);
}

void QuestPage::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<QuestPageParameters>();
  sets->SetItems(GetValues(GameDefinitions::QuestSets));
  Show(opened ? opened->Set : set_);
}

void QuestPage::OnHide(const GuiPageParameters&) {
  QuestState::Instance->MarkQuestsSeen(set_);
  PropertyStore::Save();
}

void QuestPage::SelectSet(QuestSets set) {
  // Goes before Show, which overwrites set_ with the new set.
  QuestState::Instance->MarkQuestsSeen(set_);
  Show(set);
}

void QuestPage::Show(QuestSets set) {
  set_ = set;
  CurrentSet = GameDefinitions::QuestSets[set];
  Refresh();
  SelectFirst();
  if (quests->scrollRect) quests->scrollRect->ResetScroll();
}

void QuestPage::Refresh() {
  // A copy, since the erasing below must not touch the state's own list.
  QuestState::List shown = QuestState::Instance->UnclaimedQuests;
  std::erase_if(shown, [this](const Ref<Quest>& quest) { return quest->Set() != set_; });
  Quests.SetListValue(std::move(shown));
}

void QuestPage::SelectFirst() { SelectQuest(Quests->empty() ? nullptr : Quests->front()); }

void QuestPage::SelectQuest(const Ref<Quest>& quest) {
  SelectedQuest = quest;
  for (QuestView& view : quests->Views()) view.IsSelected = view.Item() == quest;
  QuestState::Instance->MarkQuestSeen(quest);
}
