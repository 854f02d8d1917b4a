#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "enums/QuestSets.h"
#include "ui/lists/DynamicListView.h"
#include "ui/pages/GuiPageContent.h"

class Quest;
class QuestListView;
class QuestSetView;
struct QuestSetDefinition;

/// The player's quests, one set at a time, without those whose reward he has. It comes back with
/// the set that it showed last, unless QuestPageParameters name another.
class QuestPage : public GuiPageContent {
 public:
  // The scene sets these.
  Handle<DynamicListView<QuestSetView>> sets;
  Handle<QuestListView> quests;

  Bindable<std::vector<Ref<Quest>>> Quests;
  Bindable<Ref<QuestSetDefinition>> CurrentSet;  // none for a set that the server has not defined
  Bindable<Ref<Quest>> SelectedQuest;

  /// The player has seen what was in the set that he leaves.
  void SelectSet(QuestSets set);
  void SelectQuest(const Ref<Quest>& quest);

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override { Refresh(); }
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  void Show(QuestSets set);
  void Refresh();
  void SelectFirst();

  QuestSets set_ = QuestSets::Tharnum;
};
