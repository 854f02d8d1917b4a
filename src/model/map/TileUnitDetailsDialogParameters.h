#pragma once

#include <optional>
#include <string>

#include "model/map/IntVector2.h"

/// What s_dialog_tile_unit_details lists: who marches there, and who is there.
enum class ManoeuvreTypes {
  IncomingFriendlyAttacks,
  IncomingEnemyAttacks,
  IncomingReinforcements,
  CurrentReinforcements
};

/// For s_dialog_tile_unit_details: the squads of one tile, or of all land that a player owns.
struct TileUnitDetailsDialogParameters {
  ManoeuvreTypes tabToSelect{};
  std::optional<IntVector2> tile;
  std::string playerId;  // where no tile is named
  bool operator==(const TileUnitDetailsDialogParameters&) const = default;
};
