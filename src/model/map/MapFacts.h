#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Callback.h"
#include "engine/values/Global.h"
#include "model/map/MapViewPageParameters.h"

class Tile;
enum class Quests : std::int32_t;

/// What the world map's screen does for others. It fills in the callbacks while it is open.
struct MapFacts {
  using TileTest = Callback<bool(const Tile&)>;

  /// Shows a place, and opens the map for it where it is not open, with `flattenStack` in place of
  /// all open menu pages.
  static void ViewCoordinates(const MapViewPageParameters& view, bool flattenStack = false);
  static bool IsOpen();

  /// Moves the open map to a place.
  static Global<Callback<void(const MapViewPageParameters&)>> MoveView;
  /// What the map shows of a cell; none where it shows nothing.
  static Global<Callback<Ref<Tile>(int x, int y)>> GetTile;
  /// Some of the land that it is to show is still on its way.
  static Global<Callback<bool()>> IsWaiting;
  /// The nearest to the player's city that passes, among those that are shown; none beyond so many
  /// cells, 0 for as far as the player sees.
  static Global<Callback<Ref<Tile>(const TileTest&, int distance)>> GetNearestToPlayer;
  /// The same for a quest: where none is shown, the server says where there is one, and the map
  /// goes there. `found` hears whether there is any.
  static Global<
      Callback<Ref<Tile>(const TileTest&, Quests quest, const Callback<void(bool found)>&)>>
      GetNearestForQuest;

  /// The server has lost track of what the map shows.
  static Global<Callback<void()>> ReRequestVisibleArea;
  /// Forgets where the player looked, and all that is shown.
  static Global<Callback<void()>> ResetView;

  /// What the player chooses a place for; None while he does not.
  static Global<Bindable<Teleports>> InTeleportType;
  static Global<Callback<void(bool moveCameraToCity)>> CancelTeleportMode;
};
