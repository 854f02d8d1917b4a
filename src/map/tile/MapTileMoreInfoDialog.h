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
/// Where something stands, the player chooses between that and the land.
class MapTileMoreInfoDialog : public GuiPageContent {
 public:
  Handle<TileInfo> tileInfo;

  Bindable<bool> HasBase, ShowsBase;
  void ShowPart(bool base) { ShowsBase = base && HasBase; }

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;

 private:
  void FollowBase();
};
