#pragma once

#include <set>

#include "protocol/Cards.h"
#include "protocol/Definitions.h"
#include "protocol/Entities.h"
#include "protocol/MonsterDefinitions.h"
#include "protocol/Squads.h"
#include "world/LocalWorld.h"
#include "world/game/GameSettings.h"
#include "world/game/Holdings.h"

/// The player's cards. Every feature that changes some does it here, and then tells the client.
class Cards {
 public:
  explicit Cards(LocalWorld& world);

  /// What follows fails for a card that the player doesn't have.
  const Server::Card& At(const std::optional<std::string>& id) const;
  Server::Card& Change(const std::optional<std::string>& id);
  void Remove(const std::optional<std::string>& id);
  /// A monster as it comes to the player.
  static Server::Card Fresh(Monsters kind) {
    return {.cardId = std::int32_t(kind), .statTroopCount = 10, .statStamina = 100, .statLevel = 1};
  }
  /// With an id of its own. A monster without skills gets those of its kind.
  Server::Card& Add(Server::Card card);
  /// For a monster that brings some skills, and else has those of its kind.
  void Teach(Server::Card& monster, const std::vector<Server::BattleSkill>& brought);
  /// Null where the player has none.
  Server::Card* Find(Commanders kind);
  int CountMonsters() const;

  /// What such a monster has at that level.
  float StatOf(const Server::MonsterDefinition& kind, Stats stat, float level) const;
  /// The stat points that the player has spent, by card.
  std::map<std::string, std::map<Stats, float>> points;

  /// As others see it: in a battle, or shared.
  Server::BattleSquadSlot InBattle(const Server::SquadSlot& slot) const;
  Server::BattleSquad InBattle(const Server::Squad& squad) const;

  const Server::MonsterDefinition& DefinitionOf(const Server::Card& monster) const;
  const Server::CommanderDefinition& DefinitionOf(Commanders kind) const;
  const Server::Rarity& RarityOf(const Server::Card& monster) const;
  /// For the squads and auctions that it is in.
  std::vector<Server::BattleSkill> SkillsOf(const Server::Card& monster) const;

  /// It has not reached its highest level.
  bool CanRise(const Server::Entity& skill) const;
  /// Its research is lost.
  void ChangeSkill(const std::string& id, Entities type, std::int32_t level);
  /// A native skill opens the monster's other places as it rises.
  void OpenPlaces(const std::string& nativeSkill);

  /// The squad after a battle: troops that have fallen are gone, and everybody has learned from it.
  void ComeOut(const Server::Squad& squad, const Server::BattleSquad& after);

  /// What has changed since the client was told last.
  void Push(PacketServer::Client& client);
  Server::UpdateInventoryState Changes();
  Server::UpdateEntityState SkillChanges();
  void PushAll(PacketServer::Client& client);

 private:
  void OpenPlaces(const Server::Card& monster);
  void Learn(Server::Card& card) const;

  std::map<std::string, Server::Card> all_;
  std::set<std::string> changed_, changedSkills_;
  const Server::UpdateGameDefinitions definitions_;
  const GameSettings& settings_;
  Holdings& holdings_;
  int added_ = 0, taught_ = 0;
};
