#pragma once

#include "engine/math/Vector2.h"
#include "engine/values/Ref.h"

enum class Teleports : std::int32_t;
namespace Server {
struct MapDataRegion;
}

/// What the world map is to show: a place of it, or a part as it was when somebody kept it.
struct MapViewPageParameters {
  Vector2 DesiredFocusPoint{};
  bool SelectTile = false;
  bool RoundToInt = true;    ///< looks at the middle of the cell
  Teleports TeleportType{};  ///< lets the player choose where to teleport to; 0: does not
  bool SnapTo = true;        ///< is there at once; else flies there, however long that takes
  Ref<const Server::MapDataRegion> BookmarkMapRegion{};

  static MapViewPageParameters OfSnapshot(const Server::MapDataRegion& region);
  bool BookmarkViewMode() const { return bool(BookmarkMapRegion); }

  bool operator==(const MapViewPageParameters&) const = default;
};
