#include "events/arena/ArenaCampaignView.h"

#include "model/arena/ArenaState.h"

MEMBERS(ArenaCampaignView, CanEnter, HasAttempted, HasWon, HasPrerequisites, Prerequisites,
        ShowCampaignContests)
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
  HasPrerequisites = !campaign.Prerequisites.empty();
  Prerequisites.SetListValue(campaign.Prerequisites);
}

void ArenaCampaignView::ShowCampaignContests() {
  if (Item()) ArenaState::Instance->ShowCampaignContestsScreen(Item()->ID);
}
