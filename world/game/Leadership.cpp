/*
 * Works out what the monsters of a squad gain from their commander and from each other. GainOf
 * finds three parts for one stat: the commander's affinity to the race, the number of that race,
 * and the commander's skill. Lead multiplies their sum into the stats, while MarchGain gives the
 * gain in marching speed separately.
 */
#include "world/game/Leadership.h"

#include <algorithm>

#include "engine/language/CRCUtils.h"
#include "enums/Affinity.h"
#include "enums/GlobalSettings.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"

namespace {

// The ids are made from the names, so another spelling gives another id.
constexpr auto kRallyingHorn = Entities(CRCUtils::GenerateInt("RallyingHorn")),
               kSteadyHands = Entities(CRCUtils::GenerateInt("SteadyHands")),
               kOldRoads = Entities(CRCUtils::GenerateInt("OldRoads"));
constexpr float kGainBySkill = 0.25F;

bool Raises(Entities skill, Stats stat) {
  return (skill == kRallyingHorn && stat == Stats::Attack) ||
         (skill == kSteadyHands && stat == Stats::Siege);
}

}  // namespace

Leadership::Leadership(LocalWorld& world)
    : definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
      settings_(world.Shared<GameSettings>()) {}

MonsterTypes Leadership::RaceOf(std::int32_t cardId) const {
  const auto& kinds = definitions_.monsters;
  const auto kind =
      std::ranges::find(kinds, Monsters(cardId), &Server::MonsterDefinition::uniqueId);
  return kind == kinds.end() ? MonsterTypes() : kind->type;
}

const Server::CommanderDefinition* Leadership::LeaderOf(const Server::BattleSquad& squad) const {
  const auto slot = std::ranges::find(squad.cards, SquadGridTypes::Commander,
                                      &Server::BattleSquadSlot::squadGridType);
  if (slot == squad.cards.end()) return nullptr;
  const auto& kinds = definitions_.commanders;
  const auto kind =
      std::ranges::find(kinds, Commanders(slot->cardId), &Server::CommanderDefinition::uniqueId);
  return kind == kinds.end() ? nullptr : &*kind;
}

Leadership::Gain Leadership::GainOf(const Server::BattleSquad& squad, Monsters kind,
                                    Stats stat) const {
  using enum GlobalSettings;
  if (stat == Stats::Range) return {};
  const MonsterTypes race = RaceOf(std::int32_t(kind));
  // The monster counts itself, hence the 1 taken off below: three of a race gain 0.1 at a
  // multiplier of 0.05. For a race that isn't in the squad the count is 0, and the gain stays at 0
  // instead of falling below.
  const auto alike = std::ranges::count_if(
      squad.cards, [&](const auto& slot) { return RaceOf(slot.cardId) == race; });
  Gain gain{.race = float(settings_[MonsterSiegeRaceBonusMultiplier]) *
                    float(std::max<std::ptrdiff_t>(0, alike - 1))};
  const Server::CommanderDefinition* leader = LeaderOf(squad);
  if (!leader) return gain;
  const auto affinity = std::ranges::find(leader->affinity, race, &Server::RaceAffinity::race);
  if (affinity != leader->affinity.end()) {
    const auto part = float(settings_[MonsterSiegeRaceAffinityMultiplier]);
    gain.affinity = affinity->affinity == Affinity::Positive   ? part
                    : affinity->affinity == Affinity::Negative ? -part
                                                               : 0;
  }
  if (Raises(leader->skill, stat)) gain.skill = kGainBySkill;
  return gain;
}

float Leadership::MarchGain(const Server::BattleSquad& squad) const {
  const Server::CommanderDefinition* leader = LeaderOf(squad);
  return leader && leader->skill == kOldRoads ? kGainBySkill : 0;
}

void Leadership::Lead(Server::BattleSquad& squad) const {
  using enum Stats;
  for (Server::BattleSquadSlot& slot : squad.cards) {
    for (Server::Stat& stat : slot.stats) {
      // Siege isn't among these, so the gain from kSteadyHands reaches only those who ask GainOf.
      const bool isLed = stat.type == Attack || stat.type == Defence || stat.type == Speed;
      // A gain of 0.35 makes 135 of 100. The stats change in place, so a second call would raise
      // them again. GainOf looks at the ids of the cards and not at their stats, so the order of
      // the slots doesn't matter.
      if (isLed) stat.value *= 1 + GainOf(squad, Monsters(slot.cardId), stat.type).Sum();
    }
  }
}
