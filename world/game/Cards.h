#pragma once

#include <set>

#include "protocol/Cards.h"
#include "protocol/MonsterDefinitions.h"
#include "protocol/Squads.h"
#include "world/LocalWorld.h"

/// The player's cards. Every feature that changes some does it here, and then tells the client.
class Cards {
 public:
  explicit Cards(const LocalWorld& world);

  /// What follows fails for a card that the player doesn't have.
  const Server::Card& At(const std::optional<std::string>& id) const;
  Server::Card& Change(const std::optional<std::string>& id);
  void Remove(const std::optional<std::string>& id);
  /// With an id of its own.
  Server::Card& Add(Server::Card card);
  /// Null where the player has none.
  Server::Card* Find(Commanders kind);
  int CountMonsters() const;

  /// As others see it: in a battle, or shared.
  Server::BattleSquadSlot InBattle(const Server::SquadSlot& slot) const;
  Server::BattleSquad InBattle(const Server::Squad& squad) const;

  const Server::MonsterDefinition& DefinitionOf(const Server::Card& monster) const;
  const Server::CommanderDefinition& DefinitionOf(Commanders kind) const;

  /// The squad's troops after a battle: those that have fallen are gone.
  void Bury(const Server::Squad& squad, const Server::BattleSquad& after);

  /// What has changed since the client was told last.
  void Push(PacketServer::Client& client) { client.Push(Changes()); }
  Server::UpdateInventoryState Changes();
  void PushAll(PacketServer::Client& client);

 private:
  std::map<std::string, Server::Card> all_;
  std::set<std::string> changed_;
  std::vector<Server::MonsterDefinition> monsters_;
  std::vector<Server::CommanderDefinition> commanders_;
  int added_ = 0;
};
