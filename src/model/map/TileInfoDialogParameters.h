#pragma once

#include "model/map/Tile.h"

/// For s_overlay_map_tile_info.
struct TileInfoDialogParameters {
  Ref<Tile> tileData;  ///< a copy, since the map uses its records again

  bool operator==(const TileInfoDialogParameters&) const = default;
};
