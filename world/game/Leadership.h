#pragma once

#include "protocol/Definitions.h"
#include "protocol/Squads.h"
#include "world/game/GameSettings.h"

/// What those in a squad do for each other, as their pages promise: a commander makes monsters of
/// some races stronger and others weaker, and has a skill; monsters of one race help each other.
class Leadership {
 public:
  /// What a monster gains on one of its stats, as parts of that.
  struct Gain {
    float affinity = 0, race = 0, skill = 0;
    float Sum() const { return affinity + race + skill; }
  };

  explicit Leadership(LocalWorld& world);

  /// One of that kind, in the squad.
  Gain GainOf(const Server::BattleSquad& squad, Monsters kind, Stats stat) const;
  /// So much faster the squad marches.
  float MarchGain(const Server::BattleSquad& squad) const;
  /// Its monsters are as strong as they fight.
  void Lead(Server::BattleSquad& squad) const;

 private:
  /// 0 for a commander.
  MonsterTypes RaceOf(std::int32_t cardId) const;
  /// Null without one.
  const Server::CommanderDefinition* LeaderOf(const Server::BattleSquad& squad) const;

  const Server::UpdateGameDefinitions definitions_;
  const GameSettings& settings_;
};
