/*
 * Builds monster and commander cards from server records and works out what depends on variant and
 * rarity. Both card constructors go through FillCard for the shared rarity, labels and images,
 * then set their own stats. Troop costs are first reduced to positive amounts by resource;
 * GenerateUpgradeDefinitions later scales them by rarity and level into a ladder of upgrades.
 * Rarities and global settings are read from GameDefinitions at the time of the call, so they must
 * be loaded by then.
 */
#include "definitions/MonsterDefinitions.h"

#include <cmath>

#include "definitions/GameDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/GlobalSettings.h"
#include "enums/MonsterVariantTypes.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"

namespace {

// Builds a temporary Definition to get the converted maps, then moves them into the card, which
// doesn't itself derive from Definition.
template <class Record>
void FillCard(CardDefinition& card, Record record) {
  Definition<Record> maps(std::move(record));
  card.CardRarity = maps.rarity;
  card.Labels = std::move(maps.Labels);
  card.Images = std::move(maps.Images);
}

}  // namespace

int CardDefinition::GetRarityIndex(Rarities rarity) {
  const Ref<RarityDefinition> definition = GameDefinitions::Rarities[rarity];
  return definition ? definition->rarityIndex : 0;
}

// A record without a variant counts as Standard, and one without a base is its own base, so
// readers needn't handle a missing value.
MonsterDefinition::MonsterDefinition(Server::MonsterDefinition record)
    : CardId(record.uniqueId),
      MonsterType(record.type),
      Skills(record.skill),
      SkillUnlockLevel(record.skillUnlock),
      NonAuctionable(record.nonAuctionable),
      Variant(record.variant == MonsterVariantTypes{} ? MonsterVariantTypes::Standard
                                                      : record.variant),
      VariantBase(record.variantBase == Monsters{} ? record.uniqueId : record.variantBase) {
  FillCard(*this, record);
  // The qualified ::Stats names the enum, since the member Stats hides it here.
  Stats = StatMap({{::Stats::Cost, float(record.statCost)},
                   {::Stats::Range, float(record.statRange)},
                   {::Stats::Attack, float(record.statAttack)},
                   {::Stats::Defence, float(record.statDefence)},
                   {::Stats::Intelligence, float(record.statIntelligence)},
                   {::Stats::Speed, float(record.statSpeed)},
                   {::Stats::Siege, float(record.statSiege)}});
}

bool MonsterDefinition::IsVariant() const { return Variant != MonsterVariantTypes::Standard; }

CommanderDefinition::CommanderDefinition(Server::CommanderDefinition record)
    : CardId(record.uniqueId),
      Skill(record.skill),
      ValidSlots(definitions::ByKind(record.squadGrid, &Server::SquadGrid::type,
                                     &Server::SquadGrid::value)),
      Affinity(definitions::ByKind(record.affinity, &Server::RaceAffinity::race,
                                   &Server::RaceAffinity::affinity)),
      Prerequisites(definitions::MakeAll<Prerequisite>(std::move(record.prerequisites))),
      ShowIfLocked(record.showIfLocked) {
  // Passes a copy, which leaves record.stat in place for the next line.
  FillCard(*this, record);
  Stats = StatMap(std::move(record.stat));
}

MonsterVariantTypes MonsterVariantTypeDefinition::GetPromotionFromSacrifice(
    MonsterVariantTypes sacrifice) const {
  const std::pair<MonsterVariantTypes, MonsterVariantTypes> promotions[] = {
      {MonsterVariantTypes::Standard, standard},
      {MonsterVariantTypes::VariantA, variantA},
      {MonsterVariantTypes::VariantB, variantB},
      {MonsterVariantTypes::VariantC, variantC}};
  // A target of zero means no promotion and ends at this variant's own id, as does a sacrifice
  // outside the four.
  for (auto [from, to] : promotions) {
    if (from == sacrifice && to != MonsterVariantTypes{}) return to;
  }
  return uniqueId;
}

TroopProductionCost::TroopProductionCost(Server::TroopProductionCost record)
    : maxTroops(record.maxTroops) {
  for (const Server::ResourceAmount& cost : record.cost) {
    // The test runs on the narrowed 32-bit value, so a resource whose amount ends up zero or
    // negative gets no entry.
    if (auto amount = static_cast<std::int32_t>(cost.amount); amount > 0)
      Costs.Set(cost.type, amount);
  }
}

std::vector<Ref<EntityUpgradeDefinition>> TroopProductionCost::GenerateUpgradeDefinitions(
    Entities type, Rarities rarity) const {
  using enum GlobalSettings;
  auto setting = [](GlobalSettings which) { return GameDefinitions::GlobalSettingAsFloat(which); };
  Ref<RarityDefinition> definition = GameDefinitions::Rarities[rarity];
  // An unknown rarity gives 0, which makes the base of each cost 0.
  const float multiplier = definition ? definition->skillUpgradeMultiplier : 0;
  const int levels = GameDefinitions::GlobalSettingAsInt(SkillUpgradeLevels);
  std::vector<Ref<EntityUpgradeDefinition>> upgrades;
  // Runs from 0 to levels inclusive, so an upgrade's index equals its level and there is one more
  // than the setting says.
  for (int level = 0; level <= levels; ++level) {
    auto upgrade = New<EntityUpgradeDefinition>();
    upgrade->type = type;
    upgrade->level = level;
    for (const auto& [resource, amount] : Costs) {
      const float base = float(amount) * multiplier;
      if (resource == Resources::Duration) {
        upgrade->duration = ToInt(setting(SkillResearchDurationBase) * base *
                                  std::pow(float(level), setting(SkillResearchDurationExponent)));
      } else {
        // With amount 100, multiplier 2, cost base 0.5 and exponent 2, level 3 costs 0.5 * 200 * 9
        // = 900.
        int count = ToInt(setting(SkillResearchCostBase) * base *
                          std::pow(float(level), setting(SkillResearchCostExponent)));
        upgrade->Prerequisites.emplace_back(resource, count, 0, true);
      }
    }
    upgrades.push_back(upgrade);
  }
  return upgrades;
}
