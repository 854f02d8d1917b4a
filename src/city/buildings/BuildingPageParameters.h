#pragma once

#include "engine/values/Ref.h"

class Entity;
enum class CityTiles : std::int32_t;
enum class Entities : std::int32_t;

/// For s_overlay_city_context_menu: a slot of the city, with what stands there.
struct CityBuildingInfoDialogParameters {
  CityTiles Tile{};
  Entities Selection{};  // what the player is led to build there, if he can; 0 for nothing
  bool operator==(const CityBuildingInfoDialogParameters&) const = default;
};

/// For s_dialog_city_building_list: what can be built in a slot.
struct CityBuildingListDialogParameters {
  CityTiles Tile{};
  Entities Selection{};  // the list moves there; 0 for nothing
  bool operator==(const CityBuildingListDialogParameters&) const = default;
};

/// For the dialogs that speak of one building, planned or standing: its details
/// (s_dialog_city_building_info), what its next level needs (s_dialog_city_build_req), and what is
/// done there (s_dialog_ballista, s_dialog_oversight_details, crystals, mana).
struct BuildingParameters {
  Ref<Entity> Building;
  bool operator==(const BuildingParameters&) const = default;
};
