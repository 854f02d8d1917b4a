#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Callback.h"
#include "engine/values/Global.h"
#include "model/map/MapViewPageParameters.h"

class Tile;

/// What the world map's screen does for others. It fills in the callbacks while it is open.
struct MapFacts {
  /// Shows a place, and opens the map for it where it is not open.
  static void ViewCoordinates(const MapViewPageParameters& view);
  static bool IsOpen();

  /// Moves the open map to a place.
  static Global<Callback<void(const MapViewPageParameters&)>> MoveView;
  /// What the map shows of a cell; none where it shows nothing.
  static Global<Callback<Ref<Tile>(int x, int y)>> GetTile;

  /// The player is choosing a place to teleport to.
  static Global<Bindable<bool>> InTeleportMode;
  static Global<Callback<void(bool moveCameraToCity)>> CancelTeleportMode;
};
