#pragma once

#include "protocol/Bases.h"
#include "world/LocalWorld.h"

/// The player's bases, the city first.
class Bases {
 public:
  explicit Bases(const LocalWorld& world)
      : all(world.Read<Server::UpdateBaseStates>("bases").bases) {}

  std::vector<Server::Base> all;

  /// The request fails for an unknown one.
  Server::Base& At(const std::string& id);

  /// The arks that are on their way, as the map shows them.
  std::vector<Server::ArkMapMovement> Journeys() const;
  /// Of one that is in the city by now, it is over.
  static Server::ArkMapMovement JourneyOf(const Server::Base& ark);
};
