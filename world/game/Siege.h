#pragma once

#include "protocol/Definitions.h"
#include "protocol/Squads.h"
#include "world/game/GameSettings.h"

enum class SquadGridTypes : std::int32_t;

/// What the monsters of a squad do to walls: as much as the page foretells that sends them out, and
/// more where their commander knows how.
class Siege {
 public:
  explicit Siege(LocalWorld& world);

  /// Of the one in that place, with so many troops left. Each needs his stats.
  float StrengthOf(const Server::BattleSquad& squad, SquadGridTypes place, float troops) const;

 private:
  MonsterTypes RaceOf(const Server::BattleSquadSlot& slot) const;
  /// What a commander adds for a monster of that race.
  double GainBy(const Server::BattleSquadSlot& commander, MonsterTypes race) const;

  const Server::UpdateGameDefinitions definitions_;
  const GameSettings& settings_;
  const std::string me_;
};
