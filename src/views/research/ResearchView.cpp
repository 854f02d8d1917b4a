/*
 * Extends the entity view with what a research node needs: whether it is locked in its tree,
 * whether its next level can begin, and its final level. RefreshImmediate lets the base class
 * refresh first and then derives these bindings from the item and its definition, with the helpers
 * above it reading prerequisites and the queue. The button handlers open dialogs for the same
 * item, and two overrides adapt cost and speedup handling to alliance and hero research.
 */
#include "views/research/ResearchView.h"

#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/EntityCategories.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/PrerequisiteTypes.h"
#include "model/entities/EntityPageParameters.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(ResearchView, Locked, ResearchCategoryDefinition, FinalResearchLevelUpgrade, ShowDonations,
        CanUpgrade, LevelMaxed, ShowOwnDetail, ShowSpeedups, ShowMoreInfo)
LIST(ResearchListView, ResearchView)

namespace {

/// Something that opens the node in its tree. What it costs, and which buildings it needs, does
/// not.
bool OpensNode(const Prerequisite& needed, const EntityDefinition& node) {
  using enum PrerequisiteTypes;
  if (node.category == EntityCategories::AllianceResearch) {
    return needed.prerequisiteType == Wisdom || needed.prerequisiteType == MonumentLevel;
  }
  if (needed.prerequisiteType != EntityLevel) return false;
  const Ref<EntityDefinition> other = GameDefinitions::Entities[needed.entityType];
  // Only the tier directly before counts: for a node on tier 3, a needed node on tier 2 opens it,
  // while one on tier 1 or of another category is ignored.
  return other && other->category == node.category &&
         other->researchCategory == node.researchCategory && node.tier == other->tier + 1;
}

bool IsLocked(const Entity& entity) {
  const EntityDefinition& node = *entity.Definition();
  const Ref<EntityUpgradeDefinition> first = node.Upgrades[1];
  // A node that has been researched once stays open, whatever its prerequisites say now; so does
  // one without a first level.
  if (entity.Level >= 1 || !first) return false;
  std::vector<Prerequisite> opening = first->Prerequisites;
  std::erase_if(opening, [&](const Prerequisite& needed) { return !OpensNode(needed, node); });
  return !EntityState::PrerequisitesMet(opening, false, false);
}

bool CanBegin(const Entity& entity) {
  const EntityState::Upgrades& queue = EntityState::Instance->UpgradeQueues[entity.Category()];
  const Ref<EntityUpgradeDefinition> next = entity.NextLevelDefinition();
  // The queue of the node's whole category has to be empty, not just free of this node. Points
  // equal to the need suffice: with 30 needed, 30 will do and 29 will not.
  return queue.empty() && entity.Level < entity.MaxLevel() && next &&
         entity.ResearchPoints >= next->researchPoints;
}

}  // namespace

void ResearchView::ShowDetail(const Ref<Entity>& entity, Entities type, bool afterCurrentDialog) {
  using enum GuiPageIdentifier;
  const Ref<EntityDefinition> definition = GameDefinitions::Entities[type];
  // Decided by the type and not by the entity, which may be null here.
  const bool isAlliance = definition && definition->category == EntityCategories::AllianceResearch;
  const GuiPageData page{isAlliance ? s_dialog_alliance_research_detail : s_dialog_research_detail,
                         ResearchDetailParameters{entity, type}};
  if (afterCurrentDialog) {
    DialogSystem::EnqueuePageAfterCurrent(page);
  } else {
    DialogSystem::ShowPage(page);
  }
}

void ResearchView::ShowOwnDetail() { ShowDetail(Item(), Type); }

void ResearchView::ShowSpeedups() {
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_speedup, EntitySpeedupParameters{.entity = Item()}});
}

void ResearchView::ShowMoreInfo() {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_research_breakdown,
                          EntityBreakdownParameters{.entity = Item()}});
}

void ResearchView::RefreshImmediate() {
  // Goes first, since inherited values such as UpgradeDefinitions and CurrentlyUpgrading are read
  // further down.
  EntityView::RefreshImmediate();
  const Ref<Entity> entity = Item();
  if (!entity || !entity->Definition()) {
    // The leading colons name the type; without them the name would mean the member that is being
    // assigned.
    ResearchCategoryDefinition = Ref<::ResearchCategoryDefinition>();
    FinalResearchLevelUpgrade = Ref<EntityUpgradeDefinition>();
    Locked = true;
    return;
  }
  ResearchCategoryDefinition =
      GameDefinitions::ResearchCategories[entity->Definition()->researchCategory];
  const Entity::Levels& levels = UpgradeDefinitions.Value();
  FinalResearchLevelUpgrade = levels.empty() ? nullptr : levels.back();
  Locked = IsLocked(*entity);
  // Has to be set before ShowDonations, which reads it.
  LevelMaxed = entity->Level >= entity->MaxLevel();
  ShowDonations = IsAllianceResearch && !LevelMaxed && !CurrentlyUpgrading;
  CanUpgrade = CanBegin(*entity);
}

ResourceAmount ResearchView::GetHighestResourceCost(
    const Ref<EntityUpgradeDefinition>& level) const {
  ResourceAmount highest = EntityView::GetHighestResourceCost(level);
  if (!level || !Item() || !Item()->IsAllianceResearch()) return highest;
  const auto tier =
      GameDefinitions::AllianceResearchPointTiers[Item()->Definition()->allianceResearchTier];
  if (!tier) return highest;
  for (const auto& [type, cost] : tier->Costs) {
    // Amounts are compared across resource types. With 500 from the base class and tier costs of
    // 300 and 800, the 800 wins; on a tie the earlier one stays.
    if (cost.Amount > highest.Amount) highest = cost;
  }
  return highest;
}

bool ResearchView::ShowSpeedupMenuIfBlocked(bool instant, const Callback<void()>& upgrade) {
  const Ref<::ResearchCategoryDefinition>& category = ResearchCategoryDefinition.Value();
  // Hero research returns before the base class is asked, so its speedup handling does not run for
  // it.
  if (category && category->heroResearch) return false;
  return EntityView::ShowSpeedupMenuIfBlocked(instant, upgrade);
}
