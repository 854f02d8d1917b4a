#pragma once

#include <cstdint>

#include "engine/language/DateTime.h"

/// A squad or an ark that heads for a tile, and when it will be there.
struct Manoeuvre {
  enum class Kind { Attack, EnemyAttack, Reinforcement, ArkPreparation, ArkMove };

  std::int32_t Tile = 0;  // its key
  DateTime EndTime;
  Kind Type{};

  auto operator<=>(const Manoeuvre&) const = default;
};
