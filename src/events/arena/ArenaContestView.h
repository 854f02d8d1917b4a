#pragma once

#include "model/arena/ArenaContest.h"
#include "ui/lists/DynamicListView.h"

class ArenaContestListView;

/// A contest of the arena. A won one has something to collect.
class ArenaContestView : public ItemView<Ref<ArenaContest>> {
 public:
  Bindable<ArenaContestTypes> Type;
  Bindable<int> NpcSquads;
  Bindable<bool> HasAttempted, HasWon, CanEnter;
  Bindable<bool> HasClaimedLoot;  ///< or has just asked for it
  Bindable<bool> LootAvailable;   ///< there is something that the player has not had yet
  Bindable<bool> CanCollect;      ///< and has won
  Bindable<bool> IsChosen;        ///< in its list

  void Refresh() override;

  // What buttons do.
  void SelectCampaignContest(bool selected);
  void ShowCampaignContestReward();
  void CollectCampaignContestReward();
  void ShowBattleLog();

 protected:
  void OnEnable() override;

 private:
  void ShowChosen();

  Handle<ArenaContestListView> list_;
};

/// The stages of a campaign. The page says which one is chosen; the list opens there.
class ArenaContestListView : public DynamicListView<ArenaContestView> {
 public:
  Bindable<Ref<ArenaContest>> Chosen;

 protected:
  void OnCreate() override;
};
