/*
 * Declares an alliance's row: fields that Refresh fills from a read-only entry, a comparison by
 * rank, and two buttons that use the id kept here.
 */
#pragma once

#include "engine/values/Ref.h"
#include "protocol/Rankings.h"
#include "ui/lists/DynamicListView.h"

/// An alliance's place in the ranking of all.
class AlliancePowerRankingView : public ItemView<Ref<const Server::AlliancePowerRankingEntry>> {
 public:
  Bindable<int> Rank, RankTotal;
  // Empty where the entry leaves them out, so an empty AllianceId means that no alliance is known.
  Bindable<std::string> AllianceId, AllianceName, AllianceLeaderName;
  Bindable<bool> IsMyAlliance;
  Bindable<Languages> Language;
  Bindable<int> Level, Members, MembersMax;
  Bindable<std::int64_t> PowerTotal, PowerCombined, PowerDominion;

  void Refresh() override;
  int CompareTo(const AlliancePowerRankingView* other) const;

  void ViewAllianceSummary();
  void ShowPowerBreakdown();
};
