#pragma once

#include "definitions/QuestDefinitions.h"
#include "engine/language/DateTime.h"
#include "ui/lists/DynamicListView.h"

class Quest;

/// A set of quests: a tab of the quest page, or the heading over the quests.
class QuestSetView : public ItemView<Ref<QuestSetDefinition>> {
 public:
  Bindable<QuestSets> Set;
  Bindable<bool> IsTimed;
  Bindable<DateTime> NextRefreshTime;  // of a timed one, by the server's clock
  Bindable<bool> IsVipRequired, IsAllianceRequired, IsAllowedToCollect;
  Bindable<int> QuestsToClaimCount, UnseenQuestCount;
  Bindable<bool> IsSelected;  // the page around it shows this set

  void Refresh() override;

  /// For a tab that the player has chosen.
  void ViewSet(bool isChosen);

 protected:
  void OnEnable() override;

 private:
  int CountIn(const std::vector<Ref<Quest>>& quests) const;
};
