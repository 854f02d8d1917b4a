#pragma once

#include "protocol/Definitions.h"
#include "world/game/GameSettings.h"
#include "world/game/Land.h"
#include "world/game/Players.h"

/// How much may still turn up around the player's frontier bases, which their signs and pages tell.
class HidingPlaces {
 public:
  explicit HidingPlaces(LocalWorld& world);

  int CountAround(const Server::Coord& base) const;

 private:
  int TilesAround(const Server::Coord& base, int radius) const;
  bool IsOpen(const Server::TileData& tile) const;
  bool HasBaseAround(const Server::Coord& place) const;

  const Land& land_;
  Players& players_;
  const GameSettings& settings_;
  std::set<Terrains> passable_;
};
