#pragma once

#include "protocol/Alliance.h"
#include "world/LocalWorld.h"

/// The alliances of this world, whoever is in them.
struct AllianceRecords {
  explicit AllianceRecords(const LocalWorld& world)
      : all(world.Read<Server::MultipleAllianceResult>("alliances").alliances) {}

  std::vector<Server::Alliance> all;
  /// What the player's gifts for research were worth, by the alliance that got them.
  std::map<std::string, std::int32_t> researchGifts;
};
