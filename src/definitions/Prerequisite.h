#pragma once

#include "protocol/Shared.h"

/// Something that must be reached before something else is possible. How far the player has come
/// is answered where the player's state is known.
struct Prerequisite : Server::Prerequisite {
  std::int32_t SingularCost = 0;   // of one unit, where the requirement is that of many
  bool CanCoverShortfall = false;  // what is missing may be bought

  Prerequisite() = default;
  explicit(false) Prerequisite(const Server::Prerequisite& record) : Server::Prerequisite(record) {}
  /// So much of a resource.
  Prerequisite(Resources resource, std::int32_t count, std::int32_t singularCost,
               bool canCoverShortfall);

  friend bool operator==(const Prerequisite&, const Prerequisite&) = default;
};
