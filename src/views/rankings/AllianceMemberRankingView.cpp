/*
 * Copies a member's ranking entry into bindable fields and compares views by rank. The buttons
 * take the player's id from the entry, as no field keeps it, and do nothing without an entry.
 */
#include "views/rankings/AllianceMemberRankingView.h"

#include "model/player/PlayerState.h"

MEMBERS(AllianceMemberRankingView, Rank, RankTotal, PlayerName, IsMe, PowerTotal, WarPoints,
        SupportPoints, VorrackPoints, OnPlayerNameClicked, ShowPowerBreakdown)
LIST(AllianceMemberRankingListView, AllianceMemberRankingView)

void AllianceMemberRankingView::Refresh() {
  ItemView::Refresh();
  // A default entry stands in for a missing one, so the former member's values are overwritten.
  const auto entry = Item() ? *Item() : Server::AllianceMemberRankingEntry();
  Rank = entry.rank;
  RankTotal = entry.rankTotal;
  PlayerName = entry.playerName.value_or("");
  IsMe = PlayerState::IsMe(entry.playerId.value_or(""));
  PowerTotal = entry.power ? entry.power->total : 0;
  WarPoints = entry.pointsWar;
  SupportPoints = entry.pointsSupport;
  VorrackPoints = entry.pointsVorrack;
}

int AllianceMemberRankingView::CompareTo(const AllianceMemberRankingView* other) const {
  // Rank 3 against rank 5 gives -2, so the lower rank goes first; a null view goes last.
  return other ? Rank - other->Rank : -1;
}

void AllianceMemberRankingView::OnPlayerNameClicked() {
  if (Item()) PlayerState::Instance->ShowPlayerProfile(Item()->playerId.value_or(""), false);
}

void AllianceMemberRankingView::ShowPowerBreakdown() {
  if (Item()) PlayerState::Instance->ShowPowerBreakdown(Item()->playerId.value_or(""));
}
