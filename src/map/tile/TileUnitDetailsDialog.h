#pragma once

#include <optional>

#include "model/map/Grid.h"
#include "model/map/TileUnitDetailsDialogParameters.h"
#include "net/AckHandler.h"
#include "protocol/Map.h"
#include "ui/pages/GuiPageContent.h"

class ServerContent;
class TileSquadListView;

/// Who stands on a tile, or on all land of the player, and who is on his way there.
class TileUnitDetailsDialog : public GuiPageContent {
 public:
  Handle<ServerContent> content;
  Handle<TileSquadListView> squads;

  Bindable<ManoeuvreTypes> CurrentTab;
  Bindable<bool> IsOneTile;
  Bindable<std::string> Place;  ///< of that tile
  Bindable<bool> AlliedLand;    ///< of the player's side: reinforcements stand there

  // What the tabs do.
  void ShowFriendlyAttacks() { ShowTab(ManoeuvreTypes::IncomingFriendlyAttacks); }
  void ShowEnemyAttacks() { ShowTab(ManoeuvreTypes::IncomingEnemyAttacks); }
  void ShowIncomingReinforcements() { ShowTab(ManoeuvreTypes::IncomingReinforcements); }
  void ShowReinforcements() { ShowTab(ManoeuvreTypes::CurrentReinforcements); }

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  void Request(const AckHandler& answered) const;
  void OnTilesChanged(const Grid::Region& region);
  void AskAnew();
  void OnTileDetailed(const Grid::Region& region);
  void OnOwnedTiles(const Server::UpdateTileSquadDataForOwnedTiles& update);
  void ShowTab(ManoeuvreTypes tab);

  bool isRefreshing_ = false;
  std::optional<IntVector2> tile_;  // none for all land of the player
  Server::TileSquadDataForOwnedTiles known_;
};
