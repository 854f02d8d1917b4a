/*
 * Turns the server's entity records into tables by level. An EntityDefinition moves each upgrade
 * into a step of its own and links it to the step one level below; through these links a step adds
 * up its effects when first asked. Costs and other conditions end up in one list of prerequisites
 * per step, to which WaitForCategory can add those of a research category.
 */
#include "definitions/EntityDefinitions.h"

#include <cmath>

#include "definitions/GameDefinitions.h"
#include "engine/language/Numbers.h"
#include "engine/language/StableSort.h"
#include "engine/math/Colour.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/ResearchCategories.h"

EntityUpgradeDefinition::EntityUpgradeDefinition(Server::EntityUpgradeDefinition record)
    : Definition(std::move(record)),
      Effects(definitions::MakeAll<EffectDefinition>(std::move(effects))) {
  for (const Server::ResourceAmount& price : cost) {
    // A price of zero or less is no condition, so it doesn't get into the list.
    if (price.amount <= 0) continue;
    Prerequisites.emplace_back(price.type, static_cast<std::int32_t>(price.amount), 0, true);
  }
  for (const Server::Prerequisite& needed : prerequisites) {
    Prerequisites.emplace_back(needed);
    // These are kept a second time, so that WaitForCategory can look at the step's own conditions
    // without the costs.
    if (needed.prerequisiteType != PrerequisiteTypes::ResourceAmount) {
      NonResourcePrerequisites.emplace_back(needed);
    }
  }
  // Marks where the step's own prerequisites end; what lies behind comes from a category.
  ownPrerequisites_ = Prerequisites.size();
}

void EntityUpgradeDefinition::WaitForCategory(const ResearchCategoryDefinition* category) {
  // Drops what an earlier call added, so that calling again doesn't pile it up. With 2 of its own
  // and 3 from a category, the list goes from 5 back to 2 before anything is added. It happens
  // before the returns below, so a call without a category also clears the old ones.
  Prerequisites.erase(Prerequisites.begin() + std::ptrdiff_t(ownPrerequisites_),
                      Prerequisites.end());
  for (const Prerequisite& needed : NonResourcePrerequisites) {
    Ref<EntityDefinition> entity = GameDefinitions::Entities[needed.entityType];
    // A condition on another research node already holds this step back, so the category's are not
    // needed.
    if (entity && entity->category == EntityCategories::ResearchTree) return;
  }
  if (!category || category->type == ResearchCategories::None) return;
  const std::vector<Prerequisite>& more = category->ResearchAvailablePrerequisites;
  Prerequisites.insert(Prerequisites.end(), more.begin(), more.end());
}

// The effect found has its accumulated strength, not just this level's share. The pointer leads
// into the step's own list, so it must not outlive the step; it is null where nothing matches.
const EffectDefinition* EntityUpgradeDefinition::FindMatchingEffect(
    const EffectDefinition& effect) const {
  for (const EffectDefinition& own : AccumulatedEffects()) {
    if (own.IsTheSameEffectType(effect)) return &own;
  }
  return nullptr;
}

// Asks the previous step, which asks the one before it, and so on down. If levels 1 to 3 add 5, 5
// and 10, level 3 finds 10 below and answers 20. Only effects that this level lists are in the
// result, and one that the previous level lacks starts from its own strength.
const std::vector<EffectDefinition>& EntityUpgradeDefinition::AccumulatedEffects() const {
  if (!previous_) return Effects;
  // Equal sizes mean that the totals were built before. They are not built again, so SetPrevious
  // has to come before the first request.
  if (accumulated_.size() == Effects.size()) return accumulated_;
  for (const EffectDefinition& effect : Effects) {
    const EffectDefinition* earlier = previous_->FindMatchingEffect(effect);
    accumulated_.push_back(earlier ? *earlier : effect);
    if (earlier) accumulated_.back().delta += effect.delta;
  }
  return accumulated_;
}

// Goes by Prerequisites rather than the record's cost, so it leaves out prices of zero and
// includes resources that a category has added. For a resource named twice, the later entry
// counts.
DictionaryWithDefault<Resources, std::int32_t> EntityUpgradeDefinition::GetResourceCosts() const {
  DictionaryWithDefault<Resources, std::int32_t> costs;
  for (const Prerequisite& needed : Prerequisites) {
    if (needed.prerequisiteType != PrerequisiteTypes::ResourceAmount) continue;
    costs.Set(needed.resource, ToInt(std::ceil(float(needed.count))));
  }
  return costs;
}

// Works on a copy, so the shared definition keeps its looks. A matching squad replaces only the
// kinds of picture and text it lists; without a match the copy is returned unchanged.
MapBuildingDefinition MapBuildingDefinition::InSubState(int level, int subType) const {
  MapBuildingDefinition looks = *this;
  for (const Server::MapBuildingSquadDefinition& squad : squads) {
    if (squad.level != level || GameDefinitions::BaseSubTypeValues[squad.subType] != subType)
      continue;
    for (const Server::Image& image : squad.image) looks.Images.Set(image.type, image.crc);
    for (const Server::Label& label : squad.label) looks.Labels.Set(label.type, label.id);
  }
  return looks;
}

EntityDefinition::EntityDefinition(Server::EntityDefinition record)
    : Definition(std::move(record)), Loot(std::move(loot)) {
  // A field left at its default value becomes None, so that comparisons with None also hold for
  // records that don't set it.
  if (researchCategory == ResearchCategories{}) researchCategory = ResearchCategories::None;
  if (secondaryType == Entities{}) secondaryType = Entities::None;
  StableSort(Loot, [](const Server::EntityLoot& a, const Server::EntityLoot& b) {
    // An entry without loot data counts as 0. Importances of 3, nothing and 1 end up as nothing,
    // 1, 3; equal ones keep the server's order.
    auto importance = [](const auto& l) { return l.loot ? l.loot->lootImportance : 0; };
    return importance(a) < importance(b);
  });
  for (Server::EntityUpgradeDefinition& upgrade : upgrades) {
    // Read before the record is moved into its new step.
    int level = upgrade.level;
    Upgrades.Set(level, New<EntityUpgradeDefinition>(std::move(upgrade)));
  }
  // Linking waits until all steps are in the table, as the server's order need not be ascending.
  // Where the level below is missing, there is no previous step and the totals begin here.
  for (const auto& [level, upgrade] : Upgrades) {
    if (level > 0) upgrade->SetPrevious(Upgrades[level - 1]);
  }
  for (Server::MapBuildingDefinition& building : mapBuildings) {
    int level = building.level;
    MapBuildings.Set(level, New<MapBuildingDefinition>(std::move(building)));
  }
  // The elements have been moved from, so the inherited lists are emptied; Upgrades and
  // MapBuildings hold the data from here on.
  upgrades = {};
  mapBuildings = {};
}

Colour EntityDefinition::GetColour(ColourTypes wanted) const {
  Colour found;
  for (const Server::Colour& own : colour) {
    // The loop runs on after a match, so the last entry of a kind counts.
    if (own.type == wanted) found = GameDefinitions::GetColour(own.crc);
  }
  return found;
}

Ref<EntityUpgradeDefinition> EntityDefinition::Build() const {
  // A single step is not enough, as it may be just the removal at level 0.
  return Upgrades.size() >= 2 ? Upgrades[1] : Ref<EntityUpgradeDefinition>();
}

Ref<MapBuildingDefinition> EntityDefinition::GetMapBuildingAtLevel(int level,
                                                                   bool fallbackIfNotFound) const {
  if (!fallbackIfNotFound) return MapBuildings[level];
  Ref<MapBuildingDefinition> best;
  for (const auto& [at, building] : MapBuildings) {
    // With looks for levels 1, 5 and 10, a request for 7 gets those of 5 and a request for 0 gets
    // none. The table's order doesn't matter, as each candidate is compared with the best so far.
    if (at >= 0 && at <= level && (!best || at > best->level)) best = building;
  }
  return best;
}

// These abilities hang on the entity's type alone, not on its level or anything in its record.
bool EntityDefinition::CanCraft() const { return type == Entities::MysticShrine; }
bool EntityDefinition::CanMonsterResearch() const { return type == Entities::MonsterResearchLab; }
bool EntityDefinition::CanAuction() const { return type == Entities::AuctionHouse; }
bool EntityDefinition::CanHireCommanders() const { return type == Entities::CommanderHouse; }
