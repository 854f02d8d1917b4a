/*
 * Shows a daily reward, claims it and lays out the list of them. DailyRewardView copies its item
 * into bindable values at each update of the rewards, and sends the claim. The list can fill
 * itself from DailyRewardState, and after each refresh it moves to the first reward not yet
 * collected.
 */
#include "events/rewards/DailyRewardView.h"

#include <algorithm>

#include "definitions/RewardDefinitions.h"
#include "enums/DailyRewards.h"
#include "enums/GuiPageIdentifier.h"
#include "model/rewards/DailyRewardState.h"
#include "net/AckStatus.h"
#include "net/ServerTime.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"
#include "ui/scrolling/ScrollRectSnap.h"

MEMBERS(DailyRewardView, RewardType, Day, EndTime, CanCollect, Collected, ShowTimer,
        RewardResources, onClaimed, ClaimReward, ShowRewardDialog)
MEMBERS(DailyRewardListView, AutoPopulate, scrollRectSnap)

namespace {

/// He may have opened it anew meanwhile. Another reward's stays.
void CloseAll(const GuiPageData& dialog) {
  // Without parameters a dialog is known only by its identifier; with them, only pages that match
  // it entirely are closed.
  if (!dialog.parameters) return DialogSystem::ClosePages({dialog.identifier});
  for (const GuiPageData& open : DialogSystem::GetAllPageDatas()) {
    if (open == dialog) DialogSystem::ClosePage(open.parameters);
  }
}

}  // namespace

void DailyRewardView::OnEnable() {
  Listen(DailyRewardState::_onUpdateDailyRewards, &DailyRewardView::Refresh);
  NetworkItemView::OnEnable();
}

void DailyRewardView::Refresh() {
  NetworkItemView::Refresh();
  // Stands in for a missing item, so that the view goes back to default values instead of keeping
  // those of the last reward.
  const DailyReward none{DailyRewards()};
  const DailyReward& reward = Item() ? *Item() : none;
  RewardType = reward.RewardType;
  Day = reward.Day();
  EndTime = reward.EndTime;
  CanCollect = reward.CanCollect;
  Collected = reward.Collected;
  ShowTimer = reward.EndTime > ServerTime::CurrentTimeMS();
  const Ref<DailyRewardDefinition> definition = reward.Definition();
  // Without a definition the state above is still up to date, but labels, images and resources
  // stay as they were.
  if (!definition) return;
  PopulateLabels(definition->Labels);
  PopulateImages(definition->Images);
  RewardResources = definition->Resources;
}

void DailyRewardView::ClaimReward() {
  // By the time of the answer the player may be in another dialog, or that may only be covered.
  const std::vector<GuiPageData> open = DialogSystem::GetAllPageDatas();
  // The last page is the one on top. It is noted now, since another may be there when the answer
  // comes.
  const GuiPageData dialog = open.empty() ? GuiPageData() : open.back();
  DailyRewardState::Instance->ClaimReward(
      RewardType, {kNoOwner, [dialog, view = Handle<DailyRewardView>(*this)](int status) {
                     RefusalMessage::ShowIfRefused(status);
                     if (!IsHandled(status)) return;
                     // The view may be gone by the time of the answer, so its handle is tested;
                     // the dialog is closed either way. A status that is not handled returns
                     // above, and the dialog stays open.
                     if (view) view->onClaimed();
                     CloseAll(dialog);
                   }});
}

void DailyRewardView::ShowRewardDialog() {
  const Ref<DailyRewardDefinition> definition = Item() ? Item()->Definition() : nullptr;
  if (definition) {
    DialogSystem::ShowPage({definition->dialog, DailyRewardDialogParameters{*RewardType}});
  }
}

void DailyRewardListView::OnEnable() {
  Listen(FinishedRefreshHandlers, &DailyRewardListView::SnapToLevel);
  if (AutoPopulate) {
    Listen(DailyRewardState::_onUpdateDailyRewards, &DailyRewardListView::ShowRewards);
    ShowRewards();
  }
  DynamicListView::OnEnable();
}

void DailyRewardListView::ShowRewards() { SetItems(DailyRewardState::Instance->SortedRewards()); }

void DailyRewardListView::SnapToLevel() {
  const auto open = std::ranges::find_if(
      Items(), [](const Ref<DailyReward>& reward) { return !reward->Collected; });
  // If the first two rewards are collected and the third is not, the list goes to page 2, counted
  // from 0. It stays where it is when the first is still open or all are collected.
  const bool isAhead = open != Items().begin() && open != Items().end();
  if (scrollRectSnap && isAhead) scrollRectSnap->SetPage(int(open - Items().begin()));
}
