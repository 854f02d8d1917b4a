/*
 * Works out what one monster of a squad does to walls. StrengthOf turns troops and level into a
 * crew, raises it to a power, multiplies by the rounded siege stat, then lowers the result for
 * tiredness and raises it for the player's own bonus and the leadership gain. The place asked for
 * must be filled in the squad.
 */
#include "world/game/Siege.h"

#include <algorithm>
#include <cmath>

#include "enums/GlobalSettings.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "world/game/Players.h"

namespace {

using enum GlobalSettings;

double StatOf(const Server::BattleSquadSlot& slot, Stats type) {
  const auto found = std::ranges::find(slot.stats, type, &Server::Stat::type);
  return found == slot.stats.end() ? 0 : found->value;
}

}  // namespace

Siege::Siege(LocalWorld& world)
    : leadership_(world.Shared<Leadership>()),
      settings_(world.Shared<GameSettings>()),
      me_(world.Shared<Players>().Me().playerId) {}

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
  // At the threshold itself tired is 0 and the base penalty applies already; each point below
  // takes off more, but the factor does not fall under StaminaMinValue.
  const double tired = settings_[LowStaminaThreshold] - StatOf(monster, Stats::Stamina);
  if (tired >= 0) {
    own *= std::max(settings_[StaminaMinValue], 1 - settings_[StaminaBasePenalty] -
                                                    tired * settings_[StaminaTotalCostCoefficient]);
  }
  if (squad.playerId == me_) own *= 1 + settings_[SiegeBonus] / 100;
  const auto gain = leadership_.GainOf(squad, Monsters(monster.cardId), Stats::Siege);
  return float(std::floor(own * (1 + gain.Sum())));
}
