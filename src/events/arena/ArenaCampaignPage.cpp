#include "events/arena/ArenaCampaignPage.h"

#include "engine/objects/Members.h"
#include "model/arena/ArenaState.h"
#include "ui/widgets/ServerContent.h"

MEMBERS(ArenaCampaignPage, content, Campaigns)

void ArenaCampaignPage::OnEnable() {
  Listen(ArenaState::ArenaCampaignsUpdated,
         [this](const ArenaState::CampaignList& campaigns) { Campaigns = campaigns; });
}

void ArenaCampaignPage::OnShow(const GuiPageParameters&) {
  content->Ask({this, [](const AckHandler& answered) {
                  ArenaState::Instance->RequestArenaCampaigns(answered);
                }});
}
