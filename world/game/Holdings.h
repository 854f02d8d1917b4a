#pragma once

#include <algorithm>
#include <stdexcept>

#include "protocol/Entities.h"
#include "world/LocalWorld.h"

/// What the player has built, researched and trained, as far as it has levels.
class Holdings {
 public:
  explicit Holdings(const LocalWorld& world)
      : all(world.Read<Server::UpdateEntityState>("entities").entities) {}

  std::vector<Server::Entity> all;

  /// The request fails for an unknown one.
  Server::Entity& At(const std::string& id) {
    const auto found = std::ranges::find(all, id, &Server::Entity::id);
    return found == all.end() ? throw std::runtime_error("no such entity") : *found;
  }
};
