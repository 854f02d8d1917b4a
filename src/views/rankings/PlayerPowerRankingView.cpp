/*
 * Turns a player's ranking entry into bindable fields and compares views by rank. The player's
 * buttons use the PlayerId that Refresh stored, while the alliance's button reads its id from the
 * entry, as no field keeps it. Each does nothing if its id is empty.
 */
#include "views/rankings/PlayerPowerRankingView.h"

#include "enums/Languages.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"

MEMBERS(PlayerPowerRankingView, Rank, RankTotal, PlayerId, PlayerName, AllianceName, Language, IsMe,
        HasAlliance, IsMyAlliance, PowerTotal, PowerHero, PowerMilitary, OnPlayerNameClicked,
        OnAllianceNameClicked, ShowPowerBreakdown)
LIST(PlayerPowerRankingListView, PlayerPowerRankingView)

void PlayerPowerRankingView::Refresh() {
  ItemView::Refresh();
  const auto entry = Item() ? *Item() : Server::PlayerPowerRankingEntry();
  const std::string alliance = entry.allianceId.value_or("");
  Rank = entry.rank;
  RankTotal = entry.rankTotal;
  PlayerId = entry.playerId.value_or("");
  PlayerName = entry.playerName.value_or("");
  // The dash needs an entry whose alliance id is empty. A view without an entry shows an empty
  // text, and so does an alliance whose name is missing.
  AllianceName = Item() && alliance.empty() ? "-" : entry.allianceName.value_or("");
  Language = entry.playerLanguage;
  IsMe = PlayerState::IsMe(*PlayerId);
  HasAlliance = !alliance.empty();
  // False until the player's own data is there, and for an entry without an alliance, even if the
  // player has none either.
  IsMyAlliance = PlayerState::me && !alliance.empty() && alliance == PlayerState::me->AllianceId;
  const Server::PlayerPower power = entry.power ? *entry.power : Server::PlayerPower();
  PowerTotal = power.total;
  PowerHero = power.hero;
  PowerMilitary = power.military;
}

int PlayerPowerRankingView::CompareTo(const PlayerPowerRankingView* other) const {
  // Ranks 4 and 1 give 3, so this view goes behind the other.
  return other ? Rank - other->Rank : -1;
}

void PlayerPowerRankingView::OnPlayerNameClicked() {
  if (!PlayerId->empty()) PlayerState::Instance->ShowPlayerProfile(*PlayerId, false);
}

void PlayerPowerRankingView::OnAllianceNameClicked() {
  const std::string alliance = Item() ? Item()->allianceId.value_or("") : "";
  if (!alliance.empty()) AllianceState::Instance->ShowAllianceProfilePage(alliance);
}

void PlayerPowerRankingView::ShowPowerBreakdown() {
  if (!PlayerId->empty()) PlayerState::Instance->ShowPowerBreakdown(*PlayerId);
}
