#pragma once

#include "engine/objects/Bindable.h"
#include "model/map/TileUnitDetailsDialogParameters.h"
#include "ui/pages/GuiPageContent.h"

class TileInfo;
namespace Server {
struct Coord;
}

/// s_overlay_map_tile_info: the panel of the tile that the player has chosen on the map, with all
/// that he can do there. It closes when the choice ends. Questions are about the tile that they
/// were asked about, whatever the panel shows by then.
class TileInfoDialog : public GuiPageContent {
 public:
  Handle<TileInfo> info;

  /// What is less often done takes the place of the tile's description.
  Bindable<bool> ShowsMore;
  void ToggleMore() { ShowsMore = !ShowsMore; }

  // What buttons do.
  void DeployToTile();
  void BuildBase();
  void CancelBuild();
  void DemolishBase();
  void CancelDemolish();
  void ReleaseLand();
  void CancelReleaseLand();
  void ShowTeleportDialog();
  void CancelTeleport();
  void ReturnArkToBase();
  void ReturnStoredUnitFromBase();
  void Scout();
  void ShowMoreInfo();
  void ShowTileUnitDetailsDialog();
  void ShowBattleHistory();
  void BookmarkTile();
  /// For what leads away from the map.
  void Close();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override { ShowTile(parameters); }
  void OnReset(const GuiPageParameters& parameters) override { ShowTile(parameters); }
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  void ShowTile(const GuiPageParameters& parameters);
  Task CloseUnlessChosenAgain();
  Server::Coord Cell() const;
  std::string BookmarkName() const;
};
