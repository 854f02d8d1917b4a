#pragma once

#include "model/map/Tile.h"
#include "ui/pages/GuiPageContent.h"

class TileInfo;

/// For s_dialog_tile_more_info.
struct MapTileMoreInfoDialogParameters {
  Ref<Tile> tile;  ///< a copy, since the map uses its records again
  bool operator==(const MapTileMoreInfoDialogParameters&) const = default;
};

/// Everything about a tile: whose it is, what it gives, and how far it is from the player's bases.
class MapTileMoreInfoDialog : public GuiPageContent {
 public:
  Handle<TileInfo> tileInfo;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};
