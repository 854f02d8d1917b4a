/*
 * Shows a contest as a list entry and passes the player's wishes about it on to ArenaState.
 * Refresh copies the contest and derives what can be collected; it also runs on
 * PlayerOrder::Changed, because a reward that is just being collected already counts as claimed.
 * Whether the entry is the chosen one depends on the list around it.
 */
#include "events/arena/ArenaContestView.h"

#include "enums/GuiPageIdentifier.h"
#include "model/arena/ArenaState.h"
#include "model/arena/CityRewardDialogParameters.h"
#include "net/PlayerOrder.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(ArenaContestView, Type, NpcSquads, HasAttempted, HasWon, CanEnter, HasClaimedLoot,
        LootAvailable, CanCollect, IsChosen, SelectCampaignContest, ShowCampaignContestReward,
        CollectCampaignContestReward, ShowBattleLog)
MEMBERS(ArenaContestListView, Chosen)

void ArenaContestView::OnEnable() {
  ItemView::OnEnable();
  Listen(PlayerOrder::Changed, &ArenaContestView::Refresh);
  list_ = Object().GetInParents<ArenaContestListView>();
  if (list_) Listen(list_->Chosen, &ArenaContestView::ShowChosen);
}

void ArenaContestView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  const ArenaContest& contest = *Item();
  PopulateLabels(contest.Labels);
  PopulateImages(contest.Images);
  Type = contest.Type;
  NpcSquads = contest.NpcSquads;
  HasAttempted = contest.HasAttempted;
  HasWon = contest.HasWon;
  CanEnter = contest.CanEnter;
  // The order matters, as each flag builds on the one before. For a won contest whose loot is
  // being collected, HasClaimedLoot is true, which makes LootAvailable and then CanCollect false.
  HasClaimedLoot = contest.HasClaimedLoot || ArenaState::IsCollecting(contest.ID);
  LootAvailable = !HasClaimedLoot && !contest.Loot.empty();
  CanCollect = LootAvailable && HasWon;
  ShowChosen();
}

// Runs when either side changes, the item or the list's choice. Outside such a list nothing is
// chosen.
void ArenaContestView::ShowChosen() { IsChosen = Item() && list_ && list_->Chosen == Item(); }

void ArenaContestView::SelectCampaignContest(bool selected) {
  if (Item()) ArenaState::Instance->SelectCampaignContest(Item()->ID, selected);
}

void ArenaContestView::ShowCampaignContestReward() {
  if (!Item()) return;
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_city_reward, CityRewardDialogParameters{.Contest = Item()}});
}

void ArenaContestView::CollectCampaignContestReward() {
  // The item is tested too, because Refresh leaves CanCollect as it was when there is none.
  if (Item() && CanCollect) ArenaState::Instance->CollectCampaignContestReward(Item()->ID);
}

void ArenaContestView::ShowBattleLog() {
  if (Item()) ArenaState::Instance->ShowBattleLog(Item()->ID);
}

void ArenaContestListView::OnCreate() {
  DynamicListView::OnCreate();
  // Chosen is read when the refresh has finished, so it must be set before the list is filled.
  FinishedRefreshHandlers +=
      {this, [this] { ScrollTo([this](const auto& one) { return one == *Chosen; }); }};
}
