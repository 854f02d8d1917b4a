/*
 * Turns an alliance's ranking entry into bindable fields and compares views by rank. Both buttons
 * work from the AllianceId field, so they act on the alliance of the last Refresh.
 */
#include "views/rankings/AlliancePowerRankingView.h"

#include "enums/Languages.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"

MEMBERS(AlliancePowerRankingView, Rank, RankTotal, AllianceId, AllianceName, AllianceLeaderName,
        IsMyAlliance, Language, Level, Members, MembersMax, PowerTotal, PowerCombined,
        PowerDominion, ViewAllianceSummary, ShowPowerBreakdown)
LIST(AlliancePowerRankingListView, AlliancePowerRankingView)

namespace {
// Shown as the maximum while the view has no entry; an entry brings its own number.
constexpr int kMembersOfAnyAlliance = 20;
}

void AlliancePowerRankingView::Refresh() {
  ItemView::Refresh();
  const auto entry =
      Item() ? *Item()
             : Server::AlliancePowerRankingEntry{.allianceMembersMax = kMembersOfAnyAlliance};
  Rank = entry.rank;
  RankTotal = entry.rankTotal;
  AllianceId = entry.allianceId.value_or("");
  AllianceName = entry.allianceName.value_or("");
  AllianceLeaderName = entry.allianceLeaderName.value_or("");
  // The test for an empty id keeps an entry without one from matching a player whose own alliance
  // id is empty.
  IsMyAlliance =
      PlayerState::me && !AllianceId->empty() && *AllianceId == PlayerState::me->AllianceId;
  Language = entry.allianceLanguage;
  Level = entry.allianceLevel;
  Members = entry.allianceMembers;
  MembersMax = entry.allianceMembersMax;
  // Power may be absent from an entry; a default one then fills the three power fields.
  const Server::AlliancePower power = entry.power ? *entry.power : Server::AlliancePower();
  PowerTotal = power.total;
  PowerCombined = power.combined;
  PowerDominion = power.dominion;
}

int AlliancePowerRankingView::CompareTo(const AlliancePowerRankingView* other) const {
  // Rank 2 against rank 7 gives -5, which puts this view first. So does -1 against null.
  return other ? Rank - other->Rank : -1;
}

void AlliancePowerRankingView::ViewAllianceSummary() {
  AllianceState::Instance->ShowAllianceProfilePage(AllianceId);
}

void AlliancePowerRankingView::ShowPowerBreakdown() {
  if (!AllianceId->empty()) AllianceState::Instance->ShowPowerBreakdown(AllianceId);
}
