#include "world/game/Siege.h"

#include <algorithm>
#include <cmath>

#include "engine/language/CRCUtils.h"
#include "enums/Affinity.h"
#include "enums/GlobalSettings.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "world/game/Players.h"

namespace {

using enum GlobalSettings;

constexpr auto kSteadyHands = Entities(CRCUtils::GenerateInt("SteadyHands"));
constexpr double kGainBySteadyHands = 0.25;

double StatOf(const Server::BattleSquadSlot& slot, Stats type) {
  const auto found = std::ranges::find(slot.stats, type, &Server::Stat::type);
  return found == slot.stats.end() ? 0 : found->value;
}

}  // namespace

Siege::Siege(LocalWorld& world)
    : definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
      settings_(world.Shared<GameSettings>()),
      me_(world.Shared<Players>().Me().playerId) {}

MonsterTypes Siege::RaceOf(const Server::BattleSquadSlot& slot) const {
  const auto kind = std::ranges::find(definitions_.monsters, Monsters(slot.cardId),
                                      &Server::MonsterDefinition::uniqueId);
  return kind == definitions_.monsters.end() ? MonsterTypes() : kind->type;
}

double Siege::GainBy(const Server::BattleSquadSlot& commander, MonsterTypes race) const {
  const auto kind = std::ranges::find(definitions_.commanders, Commanders(commander.cardId),
                                      &Server::CommanderDefinition::uniqueId);
  if (kind == definitions_.commanders.end()) return 0;
  const auto affinity = std::ranges::find(kind->affinity, race, &Server::RaceAffinity::race);
  const double skill = kind->skill == kSteadyHands ? kGainBySteadyHands : 0;
  if (affinity == kind->affinity.end()) return skill;
  const double part = settings_[MonsterSiegeRaceAffinityMultiplier];
  return skill + (affinity->affinity == Affinity::Positive   ? part
                  : affinity->affinity == Affinity::Negative ? -part
                                                             : 0);
}

float Siege::StrengthOf(const Server::BattleSquad& squad, SquadGridTypes place,
                        float troops) const {
  const auto& monster =
      *std::ranges::find(squad.cards, place, &Server::BattleSquadSlot::squadGridType);
  const double crew = troops *
                      (settings_[MonsterSiegeLevelModifier] +
                       settings_[MonsterSiegeLevelMultiplier] * StatOf(monster, Stats::Level)) /
                      settings_[MonsterSiegeDivider];
  double own =
      std::pow(crew, settings_[MonsterSiegeExponent]) * std::round(StatOf(monster, Stats::Siege));
  const double tired = settings_[LowStaminaThreshold] - StatOf(monster, Stats::Stamina);
  if (tired >= 0) {
    own *= std::max(settings_[StaminaMinValue], 1 - settings_[StaminaBasePenalty] -
                                                    tired * settings_[StaminaTotalCostCoefficient]);
  }
  if (squad.playerId == me_) own *= 1 + settings_[SiegeBonus] / 100;

  double gain = 0;
  for (const Server::BattleSquadSlot& other : squad.cards) {
    if (other.squadGridType == SquadGridTypes::Commander) {
      gain += GainBy(other, RaceOf(monster));
    } else if (&other != &monster && RaceOf(other) == RaceOf(monster)) {
      gain += settings_[MonsterSiegeRaceBonusMultiplier];
    }
  }
  return float(std::floor(own * (1 + gain)));
}
