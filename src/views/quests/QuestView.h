#pragma once

#include "definitions/Prerequisite.h"
#include "definitions/ResourceAmount.h"
#include "engine/objects/SceneEvent.h"
#include "model/quests/Quest.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

enum class QuestCategories : std::int32_t;

/// A quest: how far the player is, and what he gets. Its buttons lead him to where he can go on, or
/// collect the reward.
class QuestView : public NetworkItemView<ItemView<Ref<Quest>>> {
 public:
  Bindable<Quests> QuestID;
  Bindable<int> Priority, Target, Progress;
  Bindable<float> ProgressAmount;  // from 0 to 1
  Bindable<Prerequisite> Condition;
  Bindable<QuestCategories> Category;
  Bindable<std::vector<ResourceAmount>> Rewards;
  Bindable<bool> Completed, Claimed, Recommended;
  Bindable<bool> IsNew;                // the player has not looked at it
  Bindable<bool> AllowedToCollect;     // some rewards are for VIPs, or for members of an alliance
  Bindable<bool> CanClaim, CanShowMe;  // what its buttons do
  Bindable<bool> LacksVip, LacksAlliance;  // why a finished one can't be collected
  Bindable<bool> IsSelected;               // the page sets it

  Event<const Ref<Quest>&> _onSelected;

  void Refresh() override;

  // For buttons.
  void SelectQuest();
  void ClaimReward();
  /// Closes the dialog that the view stands in.
  void ShowMe();

 protected:
  void OnEnable() override;
  void OnItemChanged() override;

 private:
  void OnQuestMarkedSeen(const Ref<Quest>& quest);
};

class QuestListView : public DynamicListView<QuestView> {
 public:
  /// The player has touched one.
  SceneEvent<Ref<Quest>> onSelect;

 protected:
  void ViewAdded(QuestView& view) override;
};
