#include "map/tile/MapTileMoreInfoDialog.h"

#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "map/tile/TileInfo.h"

MEMBERS(MapTileMoreInfoDialog, tileInfo, HasBase, ShowsBase, ShowPart)

void MapTileMoreInfoDialog::OnEnable() {
  Listen(tileInfo->Base, [this](const Ref<Base>& base) {
    HasBase = bool(base);
    if (!HasBase) ShowsBase = false;
  });
}

void MapTileMoreInfoDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<MapTileMoreInfoDialogParameters>();
  if (!opened || !opened->tile) {
    return VNOutput::LogError("The dialog about a tile was opened without one");
  }
  tileInfo->RefreshTileView(opened->tile);
  ShowPart(true);
  if (!tileInfo->ReceivedDetailedHP) tileInfo->RequestDetailedTileInfo();
}
