/*
 * Lists the squads on or bound for one tile, or for all of the player's tiles when no tile is
 * given. Requests only carry an acknowledgement handler; the squads come through the events that
 * OnEnable listens to, which fill known_ and show the current tab again. ShowTab filters a copy of
 * known_ and starts a wait for the next arrival, so that the list changes on time without news
 * from the server.
 */
#include "map/tile/TileUnitDetailsDialog.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "engine/objects/Members.h"
#include "enums/TileStates.h"
#include "map/tile/TileSquadView.h"
#include "model/map/MapData.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "net/ServerTime.h"
#include "ui/formatting/TextFormatting.h"
#include "ui/widgets/ServerContent.h"

ENUM_MEMBERS(ManoeuvreTypes, IncomingFriendlyAttacks, IncomingEnemyAttacks, IncomingReinforcements,
             CurrentReinforcements)
MEMBERS(TileUnitDetailsDialog, content, squads, CurrentTab, IsOneTile, Place, AlliedLand,
        ShowFriendlyAttacks, ShowEnemyAttacks, ShowIncomingReinforcements, ShowReinforcements)

void TileUnitDetailsDialog::OnEnable() {
  ListenWhileOpen(MapData::onTilesChanged, &TileUnitDetailsDialog::OnTilesChanged);
  ListenWhileOpen(MapData::onTilesChangedDetailed, &TileUnitDetailsDialog::OnTileDetailed);
  ListenWhileOpen(GameServer4X::_onUpdateTileSquadDataForOwnedTiles,
                  &TileUnitDetailsDialog::OnOwnedTiles);
}

void TileUnitDetailsDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<TileUnitDetailsDialogParameters>();
  // Without parameters of its own the dialog keeps its tile and tab and only asks for fresh lists.
  if (!opened) return AskAnew();
  tile_ = opened->tile;
  // Emptied before ShowTab, so that squads of the tile shown before don't appear under the new
  // one.
  known_ = {};
  IsOneTile = tile_.has_value();
  Place = tile_ ? TextFormatting::FormatLocation(*tile_) : "";
  // The player's own tiles are allied land from the start; for a single tile this stays false
  // until OnTileDetailed knows better.
  AlliedLand = !tile_;
  ShowTab(opened->tabToSelect);
  content->Ask({this, &TileUnitDetailsDialog::Request});
}

void TileUnitDetailsDialog::Request(const AckHandler& answered) const {
  if (!tile_) return GameServer4X::Send(Server::RequestTileSquadDataForOwnedTiles(), answered);
  const Server::Coord place{tile_->x, tile_->y};
  GameServer4X::Send(Server::RequestDetailedTileInfo{.location = place}, answered);
}

/// The lists may be out of date. One question at a time is enough.
void TileUnitDetailsDialog::OnTilesChanged(const Grid::Region& region) {
  // Without a single tile, a change in any region may concern one of the player's.
  if (!tile_ || region.Contains(tile_->x, tile_->y)) AskAnew();
}

void TileUnitDetailsDialog::AskAnew() {
  if (isRefreshing_ || content->CurrentState == ServerContent::State::Waiting) return;
  isRefreshing_ = true;
  Request(IfCutOff({this, &TileUnitDetailsDialog::AskAnew},
                   {this, [this](int, int) { isRefreshing_ = false; }}));
}

void TileUnitDetailsDialog::OnTileDetailed(const Grid::Region& region) {
  if (!tile_ || !region.Contains(tile_->x, tile_->y)) return;
  const Ref<Tile>& tile = MapData::MainTileContainer().GetTile(tile_->x, tile_->y);
  if (!tile || !tile->Valid) return;
  AlliedLand = tile->OccupiedBy == TileStates::MyVassal ||
               PlayerState::IsAllied(tile->PlayerId, "") || tile->alliedToLocalPlayer();
  known_ = {.reinforcements = tile->ReinforcementSquads,
            .incomingAttacks = tile->IncomingAttackingSquads,
            .incomingReinforcements = tile->IncomingReinforcingSquads};
  ShowTab(CurrentTab);
}

void TileUnitDetailsDialog::OnOwnedTiles(const Server::UpdateTileSquadDataForOwnedTiles& update) {
  if (tile_) return;
  // An update without data empties the lists.
  known_ = update.tileSquadData ? *update.tileSquadData : Server::TileSquadDataForOwnedTiles();
  ShowTab(CurrentTab);
}

void TileUnitDetailsDialog::ShowTab(ManoeuvreTypes tab) {
  using enum ManoeuvreTypes;
  CurrentTab = tab;
  // A copy, because the filter below removes entries that other tabs or a later call still need
  // from known_. Both attack tabs draw on the same list.
  std::vector<Server::DetailedTileSquad> shown =
      tab == CurrentReinforcements    ? known_.reinforcements
      : tab == IncomingReinforcements ? known_.incomingReinforcements
                                      : known_.incomingAttacks;
  DateTime next = DateTime::Max;
  std::erase_if(shown, [&](const Server::DetailedTileSquad& squad) {
    const bool isFriend =
        PlayerState::IsAllied(squad.playerId.value_or(""), squad.allianceId.value_or(""));
    // Drops friends from the enemy tab and everyone else from the other three: for an ally on the
    // enemy tab both sides are true, for a stranger among the reinforcements both are false.
    if (isFriend == (tab == IncomingEnemyAttacks)) return true;
    // Those who stand there already, or whose arrival time is 0, stay listed and set no wait.
    if (tab == CurrentReinforcements || squad.arrivalTime == 0) return false;
    const DateTime arrival = TimeUtils::FromUnixTime(squad.arrivalTime);
    if (arrival <= ServerTime::CurrentTime()) return true;
    // With arrivals at 10:05 and 10:02, the wait is for 10:02; the call after that drops this
    // squad and waits for 10:05.
    next = std::min(next, arrival);
    return false;
  });
  squads->SetItems(shown);
  // The old wait belonged to the previous list or tab. Max means that no squad shown has an
  // arrival to wait for.
  arrival_.Stop();
  if (next != DateTime::Max) arrival_ = StartTask(AwaitArrival(next));
}

/// Whoever has arrived isn't coming any more, and may stand there now.
Task TileUnitDetailsDialog::AwaitArrival(DateTime next) {
  // Uses the same clock as ShowTab and includes the exact moment, as its filter does, so the squad
  // waited for is dropped at once.
  co_await Until([=] { return ServerTime::CurrentTime() >= next; });
  ShowTab(CurrentTab);
  AskAnew();
}
