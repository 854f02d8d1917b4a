#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "model/map/Grid.h"
#include "model/map/Tile.h"
#include "ui/pages/GuiPageContent.h"

enum class GlobalSettings : std::int32_t;
namespace Server {
struct VirtualObjectiveRefreshResponse;
}

/// For s_dialog_scouting: the tile of one of the player's frontier bases.
struct ScoutingDialogParameters {
  Ref<Tile> tile;  ///< a copy, since the map uses its records again
  bool operator==(const ScoutingDialogParameters&) const = default;
};

/// For s_dialog_scouting_report: what the scouts have found.
struct ScoutingReportDialogParameters {
  std::vector<Ref<Tile>> Objectives;  ///< copies
  bool operator==(const ScoutingReportDialogParameters&) const = default;
};

/// Sends scouts out from a frontier base, to find objectives around it before new ones appear by
/// themselves.
class ScoutingDialog : public GuiPageContent {
 public:
  Bindable<int> VirtualObjectivePotentialSpawnCount;
  Bindable<std::string> TimeUntilRuinSpawnRefresh, TimeUntilRaidBossSpawnRefresh;
  Bindable<bool> LastRuinSpawnRefreshTimeValid, LastRaidBossSpawnRefreshTimeValid;
  Bindable<ResourceAmount> PremiumCost;  ///< of the better scouts
  Bindable<bool> CanPay;                 ///< they are sold
  Bindable<bool> ScoutingInProgress;

  // What buttons do.
  void ScoutOrderSoft();
  void ScoutOrderPremium();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override;
  void OnHide(const GuiPageParameters& parameters) override;
  void GatherPageMetrics(VNPlugin::TelemetryParams& metrics) override;

 private:
  void Refresh();
  Task KeepTimesUpToDate();
  void OnTileDetailed(const Grid::Region& region);
  void FollowTile();
  void ScoutOrder(bool premium);
  void OnScoutsBack(const Server::VirtualObjectiveRefreshResponse& response);

  Ref<Tile> tile_;
  TaskHandle refresh_;
  bool awaitsScouts_ = false;
};
