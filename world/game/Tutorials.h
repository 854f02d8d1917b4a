#pragma once

#include "protocol/TutorialDefinitions.h"
#include "world/LocalWorld.h"

class Cards;
namespace Server {
struct Entity;
struct Player;
struct Squad;
}  // namespace Server

/// In which phase of a tutorial the player is. The last phase of each is empty: who gets there is
/// through with it.
class Tutorials {
 public:
  explicit Tutorials(LocalWorld& world);

  /// For a new player: he is led through the game before he goes his own ways.
  void Begin();
  /// The request fails for a phase that there is not.
  void GoTo(PacketServer::Client& client, FTUEPhaseTypes phase);
  /// How long squads travel in the player's phase; 0 where it doesn't matter.
  float SecondsOfMarches() const;

 private:
  const std::vector<Server::FTUETutorialDefinition> all_;
  Server::Player& me_;
  std::vector<Server::Entity>& holdings_;
  Server::Squad& firstSquad_;
  Cards& cards_;
};
