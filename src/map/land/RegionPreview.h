#pragma once

#include "model/map/TileContainer.h"

/// A part of the map as it was when somebody kept it, with the relations of today.
class RegionPreview {
 public:
  /// Asks for the players whom nobody knows yet.
  explicit RegionPreview(const Server::MapDataRegion& region);

  TileContainer Tiles{2048, 512};
  /// Without its outermost cells, whose neighbours are missing.
  Grid::Region Area;
};
