#pragma once

#include <algorithm>
#include <stdexcept>

#include "enums/SquadStates.h"
#include "protocol/Bases.h"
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

  /// Another one, still without cards.
  const Server::Squad& Add(Server::Base& home) {
    const std::string id = "n" + std::to_string(all.size());
    const auto last = std::ranges::max_element(all, {}, &Server::Squad::squadIndex);
    home.squadIds.push_back(id);
    all.push_back({.squadId = id,
                   .baseId = home.baseId,
                   .state = SquadStates::Idle,
                   .playerId = home.playerId,
                   .squadIndex = last->squadIndex + 1});
    Bring(home);
    return all.back();
  }

  /// To where that base is by now, all that are at home there.
  void Bring(const Server::Base& home) {
    for (Server::Squad& squad : all) {
      if (squad.baseId != home.baseId || squad.task) continue;
      squad.location = Server::FloatCoord{float(home.location->x), float(home.location->y)};
    }
  }
};
