#pragma once

#include "core/MonoSingleton.h"
#include "engine/objects/Transform.h"

class SimpleTileView;
class Tile;
class TileOverlay;

/// Gives each tile of the map the overlays that are meant for it, and takes them back when that
/// changes.
class TileOverlayManager : public MonoSingleton<TileOverlayManager> {
 public:
  /// Templates. Those that stand one over the other do so in this order, from below.
  std::vector<Handle<TileOverlay>> overlays;

  /// Places those that stand one over the other above a tile's view.
  static void Arrange(Transform& view);

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  /// Whether the tile has any.
  bool SetUp(SimpleTileView& view);
  /// What they show of bases depends on more than the tiles.
  void RefreshBases();
  void RefreshNewPlayersLand();
  void RefreshTiles(bool (*isMeant)(const Tile&));
};
