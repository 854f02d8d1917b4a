/*
 * Shows when objectives near a base will next appear by themselves, and sends scouts to find some
 * sooner. A copy of the base's tile feeds Refresh, which fills the fields and restarts a task that
 * renews both countdowns every second until the page is hidden. Both buttons lead to ScoutOrder,
 * one through a confirmation and the other through the gold gate. ScoutOrder raises awaitsScouts_
 * and sends the request; the scouts' response takes the flag down again and replaces this page
 * with the report.
 */
#include "map/bases/ScoutingDialog.h"

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "diagnostics/telemetry/TelemetryParams.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "enums/StoreBundles.h"
#include "enums/Strings.h"
#include "model/map/MapData.h"
#include "model/store/SpendGate.h"
#include "model/store/StoreBundleState.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "protocol/Map.h"
#include "texts/StringTable.h"
#include "ui/formatting/TimeFormatting.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(ScoutingDialog, VirtualObjectivePotentialSpawnCount, TimeUntilRuinSpawnRefresh,
        TimeUntilRaidBossSpawnRefresh, LastRuinSpawnRefreshTimeValid,
        LastRaidBossSpawnRefreshTimeValid, PremiumCost, CanPay, ScoutingInProgress, ScoutOrderSoft,
        ScoutOrderPremium)

using enum GuiPageIdentifier;

namespace {

/// Until objectives appear again by themselves; nothing where that is due.
TimeSpan TimeUntil(std::int64_t lastTime, GlobalSettings frequency) {
  const TimeSpan interval = TimeSpan::FromSeconds(GameDefinitions::GlobalSettingAsFloat(frequency));
  const TimeSpan since = ServerTime::CurrentTime() - TimeUtils::FromUnixTime(lastTime);
  // With an interval of 3600 seconds and a last refresh 600 seconds ago, 3000 remain. After 4000
  // seconds the difference would be -400, which is raised to zero.
  return std::max(interval - since, TimeSpan());
}

std::string TextUntil(std::int64_t lastTime, GlobalSettings frequency) {
  // Zero or less is no valid time, as in the two Valid fields; counted from there, the refresh
  // would seem long overdue.
  if (lastTime <= 0) return "";
  return TimeFormatting::LocaliseDuration(TimeUntil(lastTime, frequency), {.dynamic = true});
}

// The order names no tile, so an open request for one base holds up scouting from the others too.
PlayerOrder Scouting() { return PlayerOrder::Of<Server::RequestVirtualObjectiveRefresh>(); }

}  // namespace

void ScoutingDialog::OnEnable() {
  ListenWhileOpen(MapData::onTilesChangedDetailed, &ScoutingDialog::OnTileDetailed);
  Listen(GameServer4X::_onVirtualObjectiveRefreshResponse, &ScoutingDialog::OnScoutsBack);
  Listen(PlayerOrder::Changed, [this] { ScoutingInProgress = Scouting().IsOpen(); });
}

void ScoutingDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<ScoutingDialogParameters>();
  // Parameters without a tile leave the former one in place, and the page is refreshed for that.
  if (opened && opened->tile) tile_ = opened->tile;
  if (tile_) Refresh();
}

void ScoutingDialog::OnReturn(const GuiPageParameters&) {
  if (tile_) FollowTile();
}

// The countdown loops without end, so it has to be stopped here; the next Refresh starts it again.
void ScoutingDialog::OnHide(const GuiPageParameters&) { refresh_.Stop(); }

void ScoutingDialog::Refresh() {
  VirtualObjectivePotentialSpawnCount = tile_->VirtualObjectivePotentialSpawnCount;
  LastRuinSpawnRefreshTimeValid = tile_->LastRuinSpawnRefreshTime > 0;
  LastRaidBossSpawnRefreshTimeValid = tile_->LastRaidBossSpawnRefreshTime > 0;
  const Ref<StoreBundleDefinition>& token =
      StoreBundleState::Instance->StoreBundles[StoreBundles::ScoutingToken];
  // Without a bundle the price below is 0, but CanPay is false then and keeps ScoutOrderPremium
  // from going on.
  CanPay = bool(token);
  PremiumCost = ResourceAmount::Gold(token ? token->GetCost(Resources::Gold) : 0);
  // Refresh runs again whenever the tile is followed; without this stop, an earlier loop could go
  // on writing the same fields.
  refresh_.Stop();
  refresh_ = StartTask(KeepTimesUpToDate());
}

Task ScoutingDialog::KeepTimesUpToDate() {
  for (;;) {
    TimeUntilRuinSpawnRefresh =
        TextUntil(tile_->LastRuinSpawnRefreshTime, GlobalSettings::RuinSpawnFrequency);
    TimeUntilRaidBossSpawnRefresh =
        TextUntil(tile_->LastRaidBossSpawnRefreshTime, GlobalSettings::RaidBossSpawnFrequency);
    co_await Seconds(1);
  }
}

void ScoutingDialog::OnTileDetailed(const Grid::Region& region) {
  if (tile_ && region.Contains(tile_->X, tile_->Y)) FollowTile();
}

// Callers must have checked tile_, which is read at once. Where the map has no record the old copy
// stays, and the fields are still refreshed.
void ScoutingDialog::FollowTile() {
  const Ref<Tile>& known = MapData::MainTileContainer().GetTile(tile_->X, tile_->Y);
  if (known) tile_ = New<Tile>(*known);
  Refresh();
}

void ScoutingDialog::ScoutOrderSoft() {
  if (ScoutingInProgress) return;
  ConfirmationDialog::ShowConfirm({.headingText = Strings::MENU_ARE_YOU_SURE,
                                   .infoText = Strings::MAP_SCOUTING_CONFIRM,
                                   .okAction = {this, [this] { ScoutOrder(false); }},
                                   .okText = Strings::BUTTON_SEND,
                                   .cancelText = Strings::BUTTON_LATER});
}

/// The gate asks before gold is spent.
void ScoutingDialog::ScoutOrderPremium() {
  if (ScoutingInProgress || !CanPay) return;
  SpendGate::CanAffordOrPromptForGold({PremiumCost},
                                      StringTable::GetString(Strings::MAP_SCOUTING_SCOUT_NOW),
                                      {this, [this] { ScoutOrder(true); }});
}

void ScoutingDialog::ScoutOrder(bool premium) {
  // Checked again, because an order may have begun while the question or the gate was open.
  // Without a base on the tile there is no id to send.
  if (ScoutingInProgress || !tile_ || !tile_->TileBase) return;
  // Raised before sending, so that the response finds it however soon it comes.
  awaitsScouts_ = true;
  GameServer4X::Send(
      Server::RequestVirtualObjectiveRefresh{.singleBaseId = tile_->TileBase->baseId,
                                             .location = Server::Coord{tile_->X, tile_->Y},
                                             .spendPremium = premium},
      Scouting().UntilAnswered({this, [this](int, int status) {
                                  // Reads the flag before the next line changes it: if it is
                                  // already down, the scouts' response came first and the order
                                  // has had its result.
                                  RefusalMessage::ShowIfRefused(WithResult(status, !awaitsScouts_));
                                  // An unhandled status takes the flag down, so that a later
                                  // response opens no report. A handled one leaves it for
                                  // OnScoutsBack, and a flag that is already down stays down.
                                  awaitsScouts_ &= IsHandled(status);
                                }}));
}

void ScoutingDialog::OnScoutsBack(const Server::VirtualObjectiveRefreshResponse& response) {
  // Taken down in the same step as it is read, so a second response, or one that this dialog
  // didn't wait for, does nothing.
  if (!std::exchange(awaitsScouts_, false)) return;
  std::vector<Ref<Tile>> found;
  for (const Server::Coord& place : response.locations) {
    const Ref<Tile>& tile = MapData::MainTileContainer().GetTile(place);
    // Places that the map doesn't hold as valid are dropped, so the report can have fewer
    // objectives than the response names, or none.
    if (tile && tile->Valid) found.push_back(New<Tile>(*tile));
  }
  DialogSystem::CloseCurrentPage(s_dialog_scouting);
  DialogSystem::ShowPage({s_dialog_scouting_report, ScoutingReportDialogParameters{found}});
}

void ScoutingDialog::GatherPageMetrics(VNPlugin::TelemetryParams& metrics) {
  if (!tile_) return;
  const auto add = [&](const char* key, std::int64_t lastTime, GlobalSettings frequency) {
    // Leaves the key out altogether, since a zero would read as a refresh that is due now.
    if (lastTime <= 0) return;
    metrics.Add(key, ToInt<std::int64_t>(TimeUntil(lastTime, frequency).TotalSeconds()));
  };
  metrics.Add("expectedObjectives", *VirtualObjectivePotentialSpawnCount);
  add("nextScheduledRuinRefresh", tile_->LastRuinSpawnRefreshTime,
      GlobalSettings::RuinSpawnFrequency);
  add("nextScheduledRaidRefresh", tile_->LastRaidBossSpawnRefreshTime,
      GlobalSettings::RaidBossSpawnFrequency);
}
