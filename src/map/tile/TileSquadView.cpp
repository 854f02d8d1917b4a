/*
 * Turns one squad record from the server into the texts and flags of a list row, and lets the
 * player go to its tiles or its owner. Refresh works everything out anew from Item, so it can run
 * again whenever alliance data arrives. The buttons read Item directly and do nothing if the
 * record lacks the tile or player.
 */
#include "map/tile/TileSquadView.h"

#include "core/TimeUtils.h"
#include "core/math/VectorExtensions.h"
#include "model/alliance/AllianceData.h"
#include "model/alliance/AllianceState.h"
#include "model/map/MapFacts.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "ui/formatting/TextFormatting.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(TileSquadView, FromLocation, ToLocation, PlayerName, AllianceName, ArrivalTime, IsUnderWay,
        Allied, FocusOnFromTile, FocusOnToTile, GoToPlayerProfile)
MEMBERS(TileSquadListView)

namespace {

Vector2 PlaceOf(const OptionalRecord<Server::Coord>& tile) {
  return tile ? VectorExtensions::ToVector(*tile) : Vector2();
}

void LookAt(const OptionalRecord<Server::Coord>& tile) {
  // Must come first, as PlaceOf turns a missing tile into a default vector, which would move the
  // map to a place nobody meant.
  if (!tile) return;
  MapFacts::ViewCoordinates({.DesiredFocusPoint = PlaceOf(tile)});
  DialogSystem::CloseCurrentPage();
}

}  // namespace

void TileSquadView::OnEnable() {
  ItemView::OnEnable();
  Listen(AllianceState::OnAllianceUpdated, &TileSquadView::Refresh);  // one that was asked for
}

void TileSquadView::Refresh() {
  ItemView::Refresh();
  const Server::DetailedTileSquad& squad = Item();
  const std::string allianceId = squad.allianceId.value_or("");
  // The alliance may not be known yet. The name then stays empty until OnAllianceUpdated brings
  // Refresh back.
  const Ref<AllianceData> alliance =
      allianceId.empty() ? nullptr : AllianceState::GetAlliance(allianceId, true);
  FromLocation = TextFormatting::FormatLocation(PlaceOf(squad.fromTile));
  ToLocation = TextFormatting::FormatLocation(PlaceOf(squad.toTile));
  PlayerName = squad.playerName.value_or("");
  AllianceName = alliance ? alliance->AllianceName : "";
  ArrivalTime = TimeUtils::FromUnixTime(squad.arrivalTime);
  // Compared with the server's clock, and only at this moment: the flag doesn't change by itself
  // when the squad arrives. An arrival time of 0 lies in 1970 and so counts as not under way.
  IsUnderWay = ArrivalTime > ServerTime::CurrentTime();
  Allied = PlayerState::IsAllied(squad.playerId.value_or(""), allianceId);
}

void TileSquadView::FocusOnFromTile() { LookAt(Item().fromTile); }
void TileSquadView::FocusOnToTile() { LookAt(Item().toTile); }

void TileSquadView::GoToPlayerProfile() {
  const std::string id = Item().playerId.value_or("");
  if (!id.empty()) PlayerState::Instance->ShowPlayerProfile(id);
}
