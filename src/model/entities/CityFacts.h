#pragma once

#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

enum class EntityPlacementTypes : std::int32_t;
enum class CityTiles : std::int32_t;
enum class Entities : std::int32_t;

/// For s_menu_city_map: the building slot to select.
struct CityPageParameters {
  CityTiles SelectedTile{};
  bool operator==(const CityPageParameters&) const = default;
};

/// What the city's screen does for others. It fills in the callbacks while it is open.
struct CityFacts {
  /// Selects a slot as a tap would, and offers to build `build` there, if it is not None. False
  /// while the city can't be shown.
  static Global<Callback<bool(CityTiles slot, Entities build)>> SelectTile;
  /// The slots where something of this kind can be built now.
  static Global<Callback<std::vector<CityTiles>(EntityPlacementTypes)>> FreeTiles;
  /// Those where something has to go first: what can be cleared comes before what must be beaten,
  /// and all that is open before what is still locked.
  static Global<Callback<std::vector<CityTiles>(EntityPlacementTypes)>> OccupiedTiles;
  /// The slots with a building of this type.
  static Global<Callback<std::vector<CityTiles>(Entities)>> TilesOf;
  /// The player can't use what stands in the slot yet.
  static Global<Callback<bool(CityTiles slot)>> IsLocked;
  /// The city's camera looks at the slot.
  static Global<Callback<bool(CityTiles slot)>> IsInView;

  /// The city has been shown for the first time since the login.
  static Global<Event<>> OnFirstCityVisit;
};
