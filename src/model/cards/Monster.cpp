/*
 * Builds monster cards from server records, squad slots, auctions or a bare kind, and works out
 * the figures that depend on their stats. The definition of the kind is applied first and replaces
 * Stats, then the values of the source are set over it. A stats breakdown is made from the
 * finished card, so the constructors that change stats or skills after Refresh make it again at
 * their end. Cards from a squad slot get none, and single stats are then explained on demand.
 */
#include "model/cards/Monster.h"

#include <cmath>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/CardTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Stats.h"
#include "model/cards/CardStatsBreakdown.h"
#include "model/entities/Entity.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Auction.h"

namespace {

float Setting(GlobalSettings setting) { return GameDefinitions::GlobalSettingAsFloat(setting); }

}  // namespace

Monster::Monster(const Server::Card& record, bool fakeCard) {
  IsFake = fakeCard;
  Refresh(record);
}

Monster::Monster(const Server::BattleSquadSlot& slot, const std::string& squadId, bool isSnapshot) {
  IsFake = true;
  IsSnapshot = isSnapshot;
  InventoryId = GameServer4X::GetFakeObjectID();
  SquadId = squadId;
  UniqueCardId = slot.cardId;
  LastStaminaUpdate = ServerTime::CurrentTime();
  // Needs UniqueCardId, and must precede the stats of the slot, which it would otherwise wipe out.
  RefreshFromMonsterDefinition();
  for (const Server::Stat& stat : slot.stats) Stats.Set(stat.type, stat.value);
  for (const Server::BattleSkill& skill : slot.skills) {
    // The number of skills so far is the index of the one being added, and so selects its unlock
    // level.
    Skills.push_back(New<BattleSkill>(skill.type, skill.level, skill.activeSlot,
                                      UnlockLevelOf(Skills.size()), true));
  }
}

Monster::Monster(const Server::Auction& auction) : Monster(auction.cardId) {
  IsAuctionCard = true;
  Stats.Set(::Stats::Level, float(auction.cardLevel));
  Stats.Set(::Stats::EarnedXp, float(auction.cardXp));
  // The constructor for the kind has filled in the default skills; they give way to those of the
  // auction.
  Skills.clear();
  for (const Server::BattleSkill& skill : auction.skills) {
    Skills.push_back(New<BattleSkill>(skill.type, skill.level, skill.activeSlot, 0, true));
  }
  // The breakdown made by the delegated constructor describes a card of level 1, so it is replaced
  // once level, experience and skills are set.
  ResetStatsBreakdownToLocalData();
}

// Refresh runs on a record that holds little but the kind; level, troops and stamina are then set
// to their starting values. Without a definition the card gets no skills.
Monster::Monster(Monsters kind) : Monster(Server::Card{.cardId = std::int32_t(kind)}, true) {
  Stats.Set(::Stats::Level, 1);
  Stats.Set(::Stats::TroopCount, Setting(GlobalSettings::DefaultTroopCount));
  Stats.Set(::Stats::Stamina, Setting(GlobalSettings::DefaultStamina));
  const Ref<MonsterDefinition> definition = Definition();
  for (std::size_t i = 0; definition && i < definition->Skills.size(); ++i) {
    const int level = i == 0 ? 1 : 0;  // its native skill opens the other places
    Skills.push_back(
        New<BattleSkill>(definition->Skills[i], level, int(i), UnlockLevelOf(i), true));
  }
  ResetStatsBreakdownToLocalData();
}

Monster::~Monster() = default;

Ref<Monster> Monster::InPack(Monsters kind, bool isNew) {
  auto card = New<Monster>(kind);
  card->IsNew = isNew;
  return card;
}

Ref<Monster> Monster::CopyOf(const Monster& source) {
  auto copy = New<Monster>(source.CardId());
  copy->InventoryId = GameServer4X::GetFakeObjectID();
  copy->Skills.clear();
  const Ref<MonsterDefinition> definition = source.Definition();
  // Counts the places of the kind, not the skills of the source. A source with one known skill, of
  // a kind with three, gives that skill plus two from the definition at level 0.
  for (std::size_t i = 0; definition && i < definition->Skills.size(); ++i) {
    const Ref<BattleSkill> own = i < source.Skills.size() ? source.Skills[i] : nullptr;
    const Ref<Entity> skill = own ? own->Entity() : nullptr;
    copy->Skills.push_back(
        New<BattleSkill>(skill ? skill->Type : definition->Skills[i], skill ? skill->Level : 0,
                         skill ? own->ActiveSlot : int(i), source.UnlockLevelOf(i), true));
  }
  // Overwrites the starting values of the new card, so the breakdown must be made after this.
  for (const auto& [stat, value] : source.Stats) copy->Stats.Set(stat, value);
  copy->ResetStatsBreakdownToLocalData();
  return copy;
}

Ref<MonsterDefinition> Monster::Definition() const { return GameDefinitions::Monsters[CardId()]; }

float Monster::GetStat(::Stats stat) const {
  const Ref<MonsterDefinition> definition = Definition();
  return definition ? definition->Stats[stat] : 0;
}

// Gives 0 where the kind or the slot has no unlock level.
int Monster::UnlockLevelOf(std::size_t slot) const {
  const Ref<MonsterDefinition> definition = Definition();
  if (!definition || slot >= definition->SkillUnlockLevel.size()) return 0;
  return definition->SkillUnlockLevel[slot];
}

void Monster::Refresh(const Server::Card& record) {
  // Comes first because UnlockLevelOf, called in the loop below, finds the definition by it.
  UniqueCardId = record.cardId;
  Skills.clear();
  for (const std::string& id : record.skillIds) {
    const std::size_t slot = Skills.size();
    Skills.push_back(New<BattleSkill>(id, int(slot), UnlockLevelOf(slot)));
  }
  InventoryId = record.id.value_or("");
  SquadId = record.squadId;
  ProductionEndTime = TimeUtils::FromUnixTime(record.productionEndTime);
  ProductionStartTime = TimeUtils::FromUnixTime(record.productionStartTime);
  LastStaminaUpdate = TimeUtils::FromUnixTime(record.lastStaminaUpdate);
  IsFavourite = record.favourite;
  // Replaces Stats with those of the kind, so the figures of the record must follow.
  RefreshFromMonsterDefinition();
  RefreshStats(record);
  // Drops whatever the server had told of the stats before this record.
  ResetStatsBreakdownToLocalData();
}

void Monster::RefreshFromMonsterDefinition() {
  const Ref<MonsterDefinition> definition = Definition();
  if (!definition) return;
  Labels = definition->Labels;
  CardRarity = definition->CardRarity;
  Stats = definition->Stats;
  Images = definition->Images;
  Race = definition->MonsterType;
}

CardTypes Monster::GetCardType() const { return CardTypes::Monster; }

// Searches the prerequisites of the race, not of the kind, and gives the first that asks for the
// level of an entity. The result is empty if there is none or a definition is missing.
std::optional<Prerequisite> Monster::GetResearchBuildingPrerequisite() const {
  const Ref<MonsterDefinition> definition = Definition();
  const Ref<MonsterTypeDefinition> race =
      definition ? GameDefinitions::MonsterTypes[definition->MonsterType] : nullptr;
  if (!race) return {};
  for (const Prerequisite& one : race->Prerequisites) {
    if (one.prerequisiteType == PrerequisiteTypes::EntityLevel) return one;
  }
  return {};
}

bool Monster::LevelUnlocksSkill(int level) const {
  const Ref<MonsterDefinition> definition = Definition();
  if (!definition || definition->SkillUnlockLevel.empty()) return false;
  const std::vector<std::int32_t>& levels = definition->SkillUnlockLevel;
  // Skips the first entry, which belongs to the native skill: with levels 1, 10 and 20, level 10
  // gives true and level 1 false. The check for an empty list above keeps begin() + 1 valid.
  return std::find(levels.begin() + 1, levels.end(), level) != levels.end();
}

int Monster::GetSiegeCapability() const {
  using enum GlobalSettings;
  const float level = Stats[::Stats::Level], siege = Stats[::Stats::Siege];
  // Nothing is added at level 1; each further level adds the same share of the siege stat before
  // rounding.
  const float levelBonus = RoundToEven((level - 1) * siege * Setting(StatBoostPerLevel));
  const float troops =
      Stats[::Stats::TroopCount] *
      (Setting(MonsterSiegeLevelModifier) + Setting(MonsterSiegeLevelMultiplier) * level) /
      Setting(MonsterSiegeDivider);
  // The exponent applies to the troop term alone, and the product with siege is rounded down.
  float value = std::floor(std::pow(troops, Setting(MonsterSiegeExponent)) * (siege + levelBonus));

  const float rest =
      Stats[::Stats::Stamina] - float(GameDefinitions::GlobalSettingAsInt(LowStaminaThreshold));
  // The penalty already applies when stamina equals the threshold, and grows with each point below
  // it. With a base penalty of 0.25, a coefficient of 0.125 and stamina 2 below, it is 0.5 and
  // halves the value. The factor does not fall below StaminaMinValue.
  if (rest <= 0) {
    const float penalty = Setting(StaminaBasePenalty) - rest * Setting(StaminaTotalCostCoefficient);
    value = std::floor(value * std::max(Setting(StaminaMinValue), 1 - penalty));
  }
  if (const float bonus = Setting(SiegeBonus); bonus > 0) {
    // The bonus is in percent and rounded down by itself: 25 percent on 10 adds 2.
    value += std::floor(value * bonus * 0.01f);
  }
  return ToInt(value);
}

CardDetailStat Monster::GetSingleStatBreakdown(::Stats stat) const {
  // A card without a breakdown gets its answer worked out on the spot from its own figures.
  return StatsBreakdown ? StatsBreakdown->Get(stat) : CardDetailStat(stat, *this);
}

void Monster::SetStatsBreakdown(const Server::CalculateStartingStatsResponse* response) {
  if (!StatsBreakdown) ResetStatsBreakdownToLocalData();
  StatsBreakdown->SetServerData(response);
}

// Puts a new object in place of the old one, so a Ref taken earlier shows a breakdown this card no
// longer uses.
void Monster::ResetStatsBreakdownToLocalData() { StatsBreakdown = New<CardStatsBreakdown>(*this); }

void Monster::AssignStatPoints(const Server::SpendStatPoints& request) {
  for (const Server::Stat& points : request.stats) {
    // The request carries increments, not new totals: 3 points on a value of 40 give 43.
    Stats.Set(points.type, Stats[points.type] + points.value);
  }
  NetworkUpdateReceived();
}

void Monster::ResetStatPoints() {
  // Touches just the stats that a breakdown contains; others, such as those outside that list,
  // keep their values.
  for (::Stats stat : CardStatsBreakdown::ContainedStats) {
    Stats.Set(stat, GetSingleStatBreakdown(stat).BaseValue);
  }
  NetworkUpdateReceived();
}
