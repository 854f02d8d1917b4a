/*
 * Declares a row whose fields Refresh fills from a read-only entry, and the comparison that orders
 * rows by rank.
 */
#pragma once

#include "engine/values/Ref.h"
#include "protocol/Rankings.h"
#include "ui/lists/DynamicListView.h"

/// A member's place in the ranking of his alliance.
class AllianceMemberRankingView : public ItemView<Ref<const Server::AllianceMemberRankingEntry>> {
 public:
  Bindable<int> Rank, RankTotal;
  Bindable<std::string> PlayerName;
  Bindable<bool> IsMe;
  // PowerTotal is 0 if the entry brings no power.
  Bindable<std::int64_t> PowerTotal, WarPoints, SupportPoints, VorrackPoints;

  void Refresh() override;
  int CompareTo(const AllianceMemberRankingView* other) const;

  void OnPlayerNameClicked();
  void ShowPowerBreakdown();
};
