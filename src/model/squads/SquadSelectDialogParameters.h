#pragma once

#include <string>

#include "engine/values/Ref.h"

class Tile;
enum class CityTiles : std::int32_t;
enum class Tasks : std::int32_t;

/// For s_dialog_squad_selection: what the player's squads shall do, and where.
struct SquadSelectDialogParameters {
  Tasks TaskType{};
  Ref<Tile> TileData;     // on the map, to attack or to reinforce
  CityTiles CityTile{};   // of a monster nest
  std::string Warning{};  // of the map about the tile: the player has to confirm it
  bool operator==(const SquadSelectDialogParameters&) const = default;
};
