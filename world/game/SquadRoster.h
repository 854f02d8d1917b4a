#pragma once

#include <algorithm>
#include <stdexcept>

#include "protocol/Squads.h"
#include "world/LocalWorld.h"

/// The player's squads as they are now.
class SquadRoster {
 public:
  explicit SquadRoster(const LocalWorld& world)
      : all(world.Read<Server::UpdateSquadStates>("squads").squads) {}

  std::vector<Server::Squad> all;

  /// The request fails for an unknown one.
  Server::Squad& At(const std::optional<std::string>& id) {
    const auto found = std::ranges::find(all, id.value_or(""), &Server::Squad::squadId);
    return found == all.end() ? throw std::runtime_error("no such squad") : *found;
  }

  /// A card that is gone leaves the arena's squad, too.
  void Forget(const std::optional<std::string>& cardId) {
    for (Server::Squad& squad : all) {
      std::erase_if(squad.cards, [&](const auto& slot) { return slot.inventoryId == cardId; });
    }
  }
};
