#include "alliance/research/AllianceResearchDetailDialog.h"

#include "definitions/AllianceDefinitions.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/objects/SceneObject.h"
#include "enums/AlliancePermissions.h"
#include "enums/EntityCategories.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/alliance/AllianceState.h"
#include "model/entities/EntityPageParameters.h"
#include "model/player/PlayerState.h"
#include "model/store/ItemStorePageParameters.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "protocol/AllianceResearch.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(AllianceResearchDetailDialog, DonationCosts, LoyaltyReward, AlliancePointsReward,
        ShowDonateGroup, ShowInitiateGroup, ShowUpgradingGroup, CanInitiate, LacksPermission,
        QueueFull, Busy, InitiateResearch, ShowMoreInfo)
MEMBERS(ResearchDonationView, Donate)
LIST(ResearchDonationListView, ResearchDonationView)

namespace {

bool IsAllianceResearch(const Ref<Entity>& node) { return node && node->IsAllianceResearch(); }

/// What one donation to the node is, of each resource that it takes.
std::vector<ResourceAmount> CostsOf(const Entity& node) {
  std::vector<ResourceAmount> costs;
  const auto tier =
      GameDefinitions::AllianceResearchPointTiers[node.Definition()->allianceResearchTier];
  if (!tier) return costs;
  for (const auto& [type, cost] : tier->Costs) {
    if (cost.Amount > 0) costs.push_back(cost);
  }
  return costs;
}

}  // namespace

/// What was hidden meanwhile has not ended its wait.
void AllianceResearchDetailDialog::OnShow(const GuiPageParameters& parameters) {
  Busy = isAsking_;
  ResearchDetailDialog::OnShow(parameters);
}

void AllianceResearchDetailDialog::Refresh() {
  ResearchDetailDialog::Refresh();
  const Ref<::Entity> node = Entity;
  if (!IsAllianceResearch(node)) return;
  DonationCosts.SetListValue(CostsOf(*node));
  LoyaltyReward = GameDefinitions::GlobalSettingAsInt(GlobalSettings::LoyaltyPerResearchPoint);
  AlliancePointsReward =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::AlliancePointsPerResearchPoint);
  const Ref<EntityUpgrade> running =
      EntityState::Instance->CurrentUpgrade(EntityCategories::AllianceResearch);
  CurrentUpgrade = running;
  QueueFull = running && running->Parent()->Type != node->Type;
  ShowGroups(*node);
}

void AllianceResearchDetailDialog::ShowGroups(const ::Entity& node) {
  const Ref<EntityUpgradeDefinition> next = node.NextLevelDefinition();
  const bool isRunning = node.HasUpgrades();
  const bool isFilled = next && node.ResearchPoints >= next->researchPoints;
  ShowDonateGroup =
      next && !isRunning && !isFilled && EntityState::PrerequisitesMet(next, false, false);
  ShowInitiateGroup = isFilled && !isRunning;
  ShowUpgradingGroup = isRunning;
  const Ref<AllianceMember>& me = AllianceState::me;
  const bool mayBegin = me && me->MemberPermissions[AlliancePermissions::InitiateResearch];
  CanInitiate = ShowInitiateGroup && mayBegin && !QueueFull;
  LacksPermission = ShowInitiateGroup && !mayBegin;
}

void AllianceResearchDetailDialog::Donate(Resources resource) {
  const Ref<::Entity> node = Entity;
  if (Busy || !IsAllianceResearch(node)) return;
  for (const ResourceAmount& cost : CostsOf(*node)) {
    if (cost.Type != resource) continue;
    if (PlayerState::StockOf(resource) < cost.Amount) {
      return DialogSystem::ShowPage(
          {GuiPageIdentifier::s_dialog_general_store,
           ItemStorePageParameters{ItemStorePageParameters::TabForResource(resource)}});
    }
    if (PlayerState::StockOf(Resources::ResearchContributions) < 1) {
      return DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_reset_research_contributions});
    }
    GameServer4X::Send(
        Server::RequestDonateToResearchNode{
            .allianceId = PlayerState::me->AllianceId,
            .entityType = node->Type,
            .level = node->Level,
            .donation = {{.type = cost.Type, .amount = cost.Amount}}},
        BeBusy({kNoOwner, [before = PlayerState::StockOf(Resources::ResearchContributions)] {
                  return PlayerState::StockOf(Resources::ResearchContributions) < before;
                }}));
  }
}

void AllianceResearchDetailDialog::InitiateResearch() {
  const Ref<::Entity> node = Entity;
  if (Busy || !IsAllianceResearch(node)) return;
  GameServer4X::Send(
      Server::RequestInitiateAllianceResearch{.allianceId = PlayerState::me->AllianceId,
                                              .entityId = node->ID},
      BeBusy({kNoOwner, [] {
                return bool(
                    EntityState::Instance->CurrentUpgrade(EntityCategories::AllianceResearch));
              }}));
}

AckHandler AllianceResearchDetailDialog::BeBusy(const Callback<bool()>& isDone) {
  Busy = isAsking_ = true;
  return {this, [this, isDone](int, int status) {
            isAsking_ = false;
            if (ParentPage().IsOpen()) StartTask(EndBusy());
            RefusalMessage::ShowIfRefused(WithResult(status, isDone()));
          }};
}

Task AllianceResearchDetailDialog::EndBusy() {
  co_await Seconds(0.5f);
  Busy = false;
}

void AllianceResearchDetailDialog::ShowMoreInfo() {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_research_breakdown,
                          EntityBreakdownParameters{.entity = Entity}});
}

void ResearchDonationView::Donate() {
  Object().GetInParents<AllianceResearchDetailDialog>()->Donate(Item().Type);
}
