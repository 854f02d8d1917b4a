#pragma once

#include <string>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Ref.h"

class Squad;
class Tile;
struct AscensionWarningDialogParameters;

/// What lies between the player and his attack on a tile of the map.
struct TileAttack {
  Ref<Tile> tile;
  std::vector<Ref<Squad>> squads;
  std::string warning;      // about the tile; may be empty
  Callback<void()> attack;  // nothing is in the way, or the player wants it all the same

  /// Tells him why he can't, or asks whatever there is to ask.
  void Begin() const;

  /// The land itself, and not what has appeared on it.
  static bool IsOnLandOnly(const Tile& tile);
  /// It ends the protection that the player has as a new one.
  static bool EndsProtection(const Tile& tile);
  AscensionWarningDialogParameters TowerRequirements() const;

 private:
  bool IsRefused() const;
  void WarnOfTile() const;
};
