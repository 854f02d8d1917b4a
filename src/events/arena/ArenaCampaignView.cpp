/*
 * Copies a campaign into the fields of its list entry and lets a button open its contests.
 */
#include "model/arena/ArenaCampaign.h"
#include "model/arena/ArenaState.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

namespace {

/// A campaign of the arena: how far the player is with it, and what must come first.
class ArenaCampaignView : public NetworkItemView<ItemView<Ref<ArenaCampaign>>> {
 public:
  Bindable<bool> CanEnter, HasAttempted, HasWon;
  Bindable<std::vector<Prerequisite>> Prerequisites;

  void Refresh() override;
  void ShowCampaignContests();
};

}  // namespace

MEMBERS(ArenaCampaignView, CanEnter, HasAttempted, HasWon, Prerequisites, ShowCampaignContests)
LIST(ArenaCampaignListView, ArenaCampaignView)

void ArenaCampaignView::Refresh() {
  NetworkItemView::Refresh();
  // Without an item the fields below keep their last values.
  if (!Item()) return;
  const ArenaCampaign& campaign = *Item();
  PopulateLabels(campaign.Label);
  PopulateImages(campaign.Image);
  // These are copies: a change in the campaign shows here only after another Refresh.
  CanEnter = campaign.CanEnter;
  HasAttempted = campaign.HasAttempted;
  HasWon = campaign.HasWon;
  Prerequisites.SetListValue(campaign.Prerequisites);
}

void ArenaCampaignView::ShowCampaignContests() {
  // Only the ID is handed on, and an entry without an item does nothing.
  if (Item()) ArenaState::Instance->ShowCampaignContestsScreen(Item()->ID);
}
