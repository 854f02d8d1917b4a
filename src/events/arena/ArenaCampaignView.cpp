#include "events/arena/ArenaCampaignView.h"

#include "model/arena/ArenaState.h"

MEMBERS(ArenaCampaignView, CanEnter, HasAttempted, HasWon, Prerequisites, ShowCampaignContests)
LIST(ArenaCampaignListView, ArenaCampaignView)

void ArenaCampaignView::Refresh() {
  NetworkItemView::Refresh();
  if (!Item()) return;
  const ArenaCampaign& campaign = *Item();
  PopulateLabels(campaign.Label);
  PopulateImages(campaign.Image);
  CanEnter = campaign.CanEnter;
  HasAttempted = campaign.HasAttempted;
  HasWon = campaign.HasWon;
  Prerequisites.SetListValue(campaign.Prerequisites);
}

void ArenaCampaignView::ShowCampaignContests() {
  if (Item()) ArenaState::Instance->ShowCampaignContestsScreen(Item()->ID);
}
