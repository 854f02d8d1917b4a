#pragma once

#include "enums/BattleOutcomeTypes.h"
#include "world/game/Battles.h"
#include "world/game/Cards.h"
#include "world/game/Land.h"
#include "world/game/Players.h"
#include "world/game/Progress.h"

/// Battles for the land of the map. Each leaves a report, and whoever wins takes plain land, the
/// player only beside that of his own side; what stands on somebody's land is only damaged.
class Conquest {
 public:
  explicit Conquest(LocalWorld& world);

  /// A squad of the player has reached the place that it shall attack.
  BattleOutcomeTypes Attack(const Server::Squad& squad);
  /// Somebody has reached land of the player.
  void Defend(const Server::SquadMovement& march);

 private:
  /// Whoever wins takes the place.
  const Server::BattleLog& Fight(Server::BattleLog battle, Server::BattleLogReport summary,
                                 const Server::Coord& place);
  void Take(const Server::Coord& place, const std::string& playerId);
  /// Some land around it is the player's, an ally's or a vassal's.
  bool IsWithinReach(const Server::Coord& place);

  PacketServer& game_;
  Land& land_;
  Cards& cards_;
  Players& players_;
  Battles& battles_;
  Progress& progress_;
  const Server::BattleLog wild_, defence_;
  const Server::BattleSquad raiders_;
};
