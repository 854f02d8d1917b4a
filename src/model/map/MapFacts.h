#pragma once

#include "engine/math/Vector2.h"
#include "engine/objects/Bindable.h"
#include "engine/values/Callback.h"
#include "engine/values/Global.h"
#include "engine/values/Ref.h"

class Tile;
enum class Teleports : std::int32_t;

/// What is asked of the world map's screen, which fills it in while it is open.
struct MapFacts {
  struct View {
    Vector2 location;
    bool selectTile = true;
    bool roundToInt = true;
    Teleports teleportType{};  // 0: leaves teleport mode
    bool snapTo = true;

    bool operator==(const View&) const = default;
  };
  /// Shows a place, and opens the map where it is not open.
  static Global<Callback<void(const View&)>> ViewCoordinates;
  /// What the map shows of a cell; none where it shows nothing.
  static Global<Callback<Ref<Tile>(int x, int y)>> GetTile;

  /// The player is choosing a place to teleport to.
  static Global<Bindable<bool>> InTeleportMode;
  static Global<Callback<void(bool moveCameraToCity)>> CancelTeleportMode;
};
