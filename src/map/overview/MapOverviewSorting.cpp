/*
 * Orders the places of the overview and thins them out to one per cell. Sort compares by the
 * chosen criterion and settles ties by the distance from the city. OnePerLocation decides between
 * land and a base on the same cell, and treats moving bases apart, as they stand on none.
 */
#include "map/overview/MapOverviewSorting.h"

#include <limits>

#include "engine/language/Dictionary.h"
#include "engine/language/StableSort.h"
#include "model/bases/Base.h"
#include "model/map/Tile.h"

using Place = MapOverviewDetailEntry::Place;
using Places = MapOverviewSorting::Places;

namespace {

/// Bases come before all land.
std::int64_t HeldSince(const MapOverviewDetailEntry& place) {
  if (place.TileData) return place.TileData->CaptureDate;
  // Compare puts greater values first, and this lies far above capture dates. A base of level 3
  // gives the maximum less 3 and so comes before one of level 8.
  return std::numeric_limits<std::int64_t>::max() - place.Level();
}

/// Below 0 where the first comes first.
int CompareResources(const MapOverviewDetailEntry& a, const MapOverviewDetailEntry& b) {
  if (!a.TileData || !b.TileData) return 0;
  const Tile &first = *a.TileData, &second = *b.TileData;
  if (first.DegradationLevel != second.DegradationLevel) {
    return first.DegradationLevel > second.DegradationLevel ? -1 : 1;
  }
  // At equal degradation, the one whose time ends sooner comes first.
  if (first.DegradationTimeEnd == second.DegradationTimeEnd) return 0;
  return first.DegradationTimeEnd < second.DegradationTimeEnd ? -1 : 1;
}

int Compare(const MapOverviewDetailEntry& a, const MapOverviewDetailEntry& b,
            MapOverviewTileSorting by) {
  switch (by) {
    case MapOverviewTileSorting::TileLandLevel:
      return a.Level() - b.Level();
    case MapOverviewTileSorting::TileLandResources:
      return CompareResources(a, b);
    case MapOverviewTileSorting::TileTimeHeld:
      return HeldSince(a) == HeldSince(b) ? 0 : HeldSince(a) > HeldSince(b) ? -1 : 1;
    default:
      // DistanceFromCity ends here: everything is a tie, and Sort falls back on the distance.
      return 0;
  }
}

}  // namespace

void MapOverviewSorting::Sort(Places& places, MapOverviewTileSorting by) {
  StableSort(places, [by](const Place& a, const Place& b) {
    const int order = Compare(*a, *b, by);
    return order == 0 ? a->DistanceFromCity() < b->DistanceFromCity() : order < 0;
  });
}

Places MapOverviewSorting::OnePerLocation(const Places& places, bool basesWin) {
  Dictionary<std::int32_t, Place> standing;
  Places shown;
  for (const Place& place : places) {
    if (place->BaseData && place->BaseData->IsMoving()) {
      // Moving bases skip the contest for a cell, so several may be shown even where their
      // locations meet.
      if (basesWin) shown.push_back(place);
      continue;
    }
    Place& kept = standing[IntVector2::FromVector2(place->LiveLocation()).GetHashCode()];
    // The first place on a cell stays unless a later one is of the preferred kind. With basesWin,
    // a base replaces land found before it; without, land replaces the base. A base alone on its
    // cell stays in both cases.
    if (!kept || bool(place->BaseData) == basesWin) kept = place;
  }
  for (const auto& [cell, place] : standing) shown.push_back(place);
  return shown;
}

bool MapOverviewSorting::IsForBases(MapOverviewTileSorting by) {
  return by == MapOverviewTileSorting::DistanceFromCity ||
         by == MapOverviewTileSorting::TileLandLevel;
}
