#pragma once

#include "model/map/Tile.h"

/// For s_dialog_teleport.
struct TeleportDialogParameters {
  Ref<Tile> tileData;  ///< where to; a copy, since the map uses its records again

  bool operator==(const TeleportDialogParameters&) const = default;
};
