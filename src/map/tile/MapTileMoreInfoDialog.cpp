#include "map/tile/MapTileMoreInfoDialog.h"

#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "map/tile/TileInfo.h"

MEMBERS(MapTileMoreInfoDialog, tileInfo)

void MapTileMoreInfoDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<MapTileMoreInfoDialogParameters>();
  if (!opened || !opened->tile) {
    return VNOutput::LogError("The dialog about a tile was opened without one");
  }
  tileInfo->RefreshTileView(opened->tile);
  if (!tileInfo->ReceivedDetailedHP) tileInfo->RequestDetailedTileInfo();
}
