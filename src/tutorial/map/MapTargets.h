#pragma once

#include <optional>

#include "model/map/IntVector2.h"

/// The tiles of the map that the server's tutorial is about, as far as the player must still take
/// them.
struct MapTargets {
  int count = 0;
  std::optional<IntVector2> first;  // none where there is none left

  /// None until the map shows what the server knows of them.
  static std::optional<MapTargets> Attackable();
};
