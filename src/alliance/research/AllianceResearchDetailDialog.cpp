/*
 * Lets members donate to a node of alliance research and start it once it has enough points.
 * Refresh works out costs, rewards and whether other research is running, then ShowGroups chooses
 * the group of buttons that fits the node's state. Donate and InitiateResearch send under one
 * shared order for each type of node, and Busy, read from that order, holds back both until the
 * answer is there. The items of the cost list send nothing themselves but pass their resource to
 * the dialog above them.
 */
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
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/AllianceResearch.h"
#include "ui/pages/DialogSystem.h"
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
  // Without a tier the list stays empty: no donation is offered, and Donate finds nothing to send.
  if (!tier) return costs;
  for (const auto& [type, cost] : tier->Costs) {
    if (cost.Amount > 0) costs.push_back(cost);
  }
  return costs;
}

/// A gift for the node, or its start: one waits for the other.
PlayerOrder OrderAbout(const Entity& node) {
  // The key is the number of the node's type as text. Starting the research uses it too, although
  // it sends a different message.
  return PlayerOrder::Of<Server::RequestDonateToResearchNode>(std::to_string(int(node.Type)));
}

}  // namespace

void AllianceResearchDetailDialog::OnEnable() {
  ResearchDetailDialog::OnEnable();
  ListenWhileOpen(PlayerOrder::Changed, &AllianceResearchDetailDialog::Refresh);
}

void AllianceResearchDetailDialog::Refresh() {
  ResearchDetailDialog::Refresh();
  // The member Entity hides the type of that name here, hence the leading colons. The local
  // reference keeps the node alive until the method ends.
  const Ref<::Entity> node = Entity;
  if (!IsAllianceResearch(node)) return;
  DonationCosts.SetListValue(CostsOf(*node));
  LoyaltyReward = GameDefinitions::GlobalSettingAsInt(GlobalSettings::LoyaltyPerResearchPoint);
  AlliancePointsReward =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::AlliancePointsPerResearchPoint);
  const Ref<EntityUpgrade> running =
      EntityState::Instance->CurrentUpgrade(EntityCategories::AllianceResearch);
  CurrentUpgrade = running;
  // If the running research is this very node, the queue doesn't count as full; the upgrading
  // group shows instead.
  QueueFull = running && running->Parent()->Type != node->Type;
  Busy = OrderAbout(*node).IsOpen();
  ShowGroups(*node);
}

// At most one group shows. If the next level needs 1000 points, 999 still show the donations
// (given the prerequisites), 1000 show the start, and a running upgrade shows just the progress. A
// node with no further level and no upgrade shows none.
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
  // Stays false until the node is filled, so that nobody is told of a missing permission while
  // there is nothing to start.
  LacksPermission = ShowInitiateGroup && !mayBegin;
}

void AllianceResearchDetailDialog::Donate(Resources resource) {
  const Ref<::Entity> node = Entity;
  if (Busy || !IsAllianceResearch(node)) return;
  for (const ResourceAmount& cost : CostsOf(*node)) {
    if (cost.Type != resource) continue;
    // The resource is checked before the contributions. A player short of both is led to the store
    // first, and to the contributions page on a later try.
    if (PlayerState::StockOf(resource) < cost.Amount) {
      return DialogSystem::ShowPage(
          {GuiPageIdentifier::s_dialog_general_store,
           ItemStorePageParameters{ItemStorePageParameters::TabForResource(resource)}});
    }
    // Each donation needs at least one contribution left; at 0 the page that sells more opens
    // instead.
    if (PlayerState::StockOf(Resources::ResearchContributions) < 1) {
      return DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_reset_research_contributions});
    }
    GameServer4X::Send(
        Server::RequestDonateToResearchNode{
            .allianceId = PlayerState::me->AllianceId,
            .entityType = node->Type,
            .level = node->Level,
            .donation = {{.type = cost.Type, .amount = cost.Amount}}},
        OrderAbout(*node).UntilAnswered(RefusalMessage::Unless(
            {kNoOwner, [before = PlayerState::StockOf(Resources::ResearchContributions)] {
               return PlayerState::StockOf(Resources::ResearchContributions) < before;
             }})));
  }
}

void AllianceResearchDetailDialog::InitiateResearch() {
  const Ref<::Entity> node = Entity;
  if (Busy || !IsAllianceResearch(node)) return;
  GameServer4X::Send(
      Server::RequestInitiateAllianceResearch{.allianceId = PlayerState::me->AllianceId,
                                              .entityId = node->ID},
      OrderAbout(*node).UntilAnswered(RefusalMessage::Unless(
          {kNoOwner, [] {
             return bool(EntityState::Instance->CurrentUpgrade(EntityCategories::AllianceResearch));
           }})));
}

void AllianceResearchDetailDialog::ShowMoreInfo() {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_research_breakdown,
                          EntityBreakdownParameters{.entity = Entity}});
}

void ResearchDonationView::Donate() {
  // Such an item must sit below an AllianceResearchDetailDialog in the hierarchy, since the result
  // of the search is used unchecked.
  Object().GetInParents<AllianceResearchDetailDialog>()->Donate(Item().Type);
}
