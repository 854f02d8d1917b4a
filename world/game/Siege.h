#pragma once

#include "protocol/Squads.h"
#include "world/game/GameSettings.h"
#include "world/game/Leadership.h"

enum class SquadGridTypes : std::int32_t;

/// What the monsters of a squad do to walls: as much as the page foretells that sends them out, and
/// more where their commander knows how.
class Siege {
 public:
  explicit Siege(LocalWorld& world);

  /// Of the one in that place, with so many troops left. Each needs his stats.
  float StrengthOf(const Server::BattleSquad& squad, SquadGridTypes place, float troops) const;

 private:
  const Leadership& leadership_;
  const GameSettings& settings_;
  const std::string me_;
};
