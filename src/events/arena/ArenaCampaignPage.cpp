/*
 * Shows the arena's campaigns. Each showing of the page asks for them through content, but the
 * list itself is filled by the event of ArenaState, so it also follows updates that others asked
 * for.
 */
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/values/Ref.h"
#include "model/arena/ArenaCampaign.h"
#include "model/arena/ArenaState.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/widgets/ServerContent.h"

namespace {

/// s_menu_arena_main: the campaigns of the arena. Each leads to its contests.
class ArenaCampaignPage : public GuiPageContent {
 public:
  Handle<ServerContent> content;
  Bindable<std::vector<Ref<ArenaCampaign>>> Campaigns;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;
};

}  // namespace

MEMBERS(ArenaCampaignPage, content, Campaigns)

void ArenaCampaignPage::OnEnable() {
  ListenWhileOpen(ArenaState::ArenaCampaignsUpdated,
                  [this](const ArenaState::CampaignList& campaigns) { Campaigns = campaigns; });
}

void ArenaCampaignPage::OnShow(const GuiPageParameters&) {
  // The handler that content supplies goes along with the request, so the answer reaches content
  // and not this page.
  content->Ask({this, [](const AckHandler& answered) {
                  ArenaState::Instance->RequestArenaCampaigns(answered);
                }});
}
