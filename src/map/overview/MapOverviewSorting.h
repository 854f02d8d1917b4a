#pragma once

#include <vector>

#include "map/overview/MapOverviewDetailEntry.h"

/// By what the player may sort the places of the overview.
enum class MapOverviewTileSorting {
  DistanceFromCity,
  TileLandLevel,      ///< the lowest first
  TileLandResources,  ///< what has been used most first
  TileTimeHeld        ///< the newest land first
};

namespace MapOverviewSorting {

using Places = std::vector<MapOverviewDetailEntry::Place>;

void Sort(Places& places, MapOverviewTileSorting by);
/// Of land with a base on it only the base, or else only the land.
Places OnePerLocation(const Places& places, bool basesWin);
/// Whether the player can want to see his bases sorted by that, and arks on their way.
bool IsForBases(MapOverviewTileSorting by);

}  // namespace MapOverviewSorting
