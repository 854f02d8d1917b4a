#pragma once

#include "enums/BattleOutcomeTypes.h"
#include "protocol/Definitions.h"
#include "world/game/Battles.h"
#include "world/game/Cards.h"
#include "world/game/Garrisons.h"
#include "world/game/Land.h"
#include "world/game/Players.h"
#include "world/game/Progress.h"
#include "world/game/SquadRoster.h"
#include "world/game/Stock.h"
#include "world/game/Vassals.h"

/// Battles for the land of the map. Each leaves a report. Whoever wins besieges what the land or
/// its building has of hit points, and takes the place once none are left: the player what is wild
/// anywhere, and all else beside the land of his own side. Whose city falls becomes his vassal;
/// other buildings of players are only damaged. The player gets what the map says about the place.
class Conquest {
 public:
  explicit Conquest(LocalWorld& world);

  /// A squad of the player has reached the place that it shall attack. Nothing where his own side
  /// holds it by now: there is nobody to fight.
  std::optional<BattleOutcomeTypes> Attack(const Server::Squad& squad);
  /// Somebody has reached land of the player. A squad that stands there fights for it, else those
  /// who live there.
  void Defend(const Server::SquadMovement& march);

 private:
  struct Health {
    std::int32_t now = 0, whole = 0;
    bool isWalls = false;  ///< else that of those who defend the place
  };
  /// What has to be broken there; free land has none.
  Health HealthOf(const Server::TileData& tile) const;
  void Damage(const Server::Coord& place, std::int32_t hitPoints);
  /// Of the player's catapults that are near enough.
  float CatapultsNear(const Server::Coord& place) const;

  /// Nobody fights with who is protected, and the report says so.
  bool IsTurnedAway(Server::BattleLogReport summary, const Server::Coord& place);
  /// Whoever leaves nothing standing takes the place.
  const Server::BattleLog& Fight(Server::BattleLog battle, Server::BattleLogReport summary,
                                 const Server::Coord& place);
  void Take(const Server::Coord& place, const std::string& playerId);
  /// The player can't hold more land.
  bool LacksReign() const;
  /// Some land around it is the player's, an ally's or a vassal's.
  bool IsWithinReach(const Server::Coord& place);
  bool IsAllied(const std::string& playerId);
  /// What the player gets for a victory there.
  Stock::Amounts LootOf(const Server::TileData& tile);
  /// Hordes are defeated level by level.
  void Rout(std::int32_t hordeLevel);
  /// Null where no squad of the player's stands.
  const Server::Squad* GuardOf(const Server::Coord& place) const;

  PacketServer& game_;
  Land& land_;
  Cards& cards_;
  Stock& stock_;
  Players& players_;
  Battles& battles_;
  Progress& progress_;
  const SquadRoster& roster_;
  Vassals& vassals_;
  const GameSettings& settings_;
  const Garrisons garrisons_;
  const Server::UpdateGameDefinitions definitions_;
  const Server::BattleLog defence_;
  const Server::BattleSquad raiders_;
};
