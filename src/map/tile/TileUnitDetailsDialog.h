#pragma once

#include <optional>

#include "engine/values/Task.h"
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
  void OnHide(const GuiPageParameters&) override { arrival_.Stop(); }

 private:
  void Request(const AckHandler& answered) const;
  void OnTilesChanged(const Grid::Region& region);
  void AskAnew();
  void OnTileDetailed(const Grid::Region& region);
  void OnOwnedTiles(const Server::UpdateTileSquadDataForOwnedTiles& update);
  void ShowTab(ManoeuvreTypes tab);
  Task AwaitArrival(DateTime next);

  bool isRefreshing_ = false;
  std::optional<IntVector2> tile_;  // none for all land of the player
  Server::TileSquadDataForOwnedTiles known_;
  TaskHandle arrival_;  // of the next one in the list
};
