#include "map/tile/MapTileMoreInfoDialog.h"

#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "map/tile/TileInfo.h"
#include "model/map/MapData.h"

MEMBERS(MapTileMoreInfoDialog, tileInfo, HasBase, ShowsBase, ShowPart)

void MapTileMoreInfoDialog::OnEnable() {
  // What another dialog covers shows nothing, and comes back with the part that the player chose.
  ListenWhileOpen(tileInfo->Base.Changed, &MapTileMoreInfoDialog::FollowBase);
}

void MapTileMoreInfoDialog::FollowBase() {
  HasBase = bool(*tileInfo->Base);
  if (!HasBase) ShowsBase = false;
}

void MapTileMoreInfoDialog::OnShow(const GuiPageParameters& parameters) {
  OnReturn(parameters);
  ShowPart(true);
}

void MapTileMoreInfoDialog::OnReturn(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<MapTileMoreInfoDialogParameters>();
  if (!opened || !opened->tile) {
    return VNOutput::LogError("The dialog about a tile was opened without one");
  }
  // It may have changed hands while something lay over the dialog.
  const Ref<Tile>& known = MapData::MainTileContainer().GetTile(opened->tile->Location);
  tileInfo->RefreshTileView(known && known->Valid ? known : opened->tile);
  FollowBase();
  if (!tileInfo->ReceivedDetailedHP) tileInfo->RequestDetailedTileInfo();
}
