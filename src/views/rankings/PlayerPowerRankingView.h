/*
 * Declares a player's row: fields that Refresh fills from a read-only entry, a comparison by rank,
 * and buttons for the player, his alliance and his power.
 */
#pragma once

#include "engine/values/Ref.h"
#include "protocol/Rankings.h"
#include "ui/lists/DynamicListView.h"

/// A player's place in the ranking of all.
class PlayerPowerRankingView : public ItemView<Ref<const Server::PlayerPowerRankingEntry>> {
 public:
  Bindable<int> Rank, RankTotal;
  Bindable<std::string> PlayerId, PlayerName;
  Bindable<std::string> AllianceName;  ///< "-" without one
  Bindable<Languages> Language;
  // HasAlliance goes by the alliance's id and not by its name, so it can be true while
  // AllianceName is empty.
  Bindable<bool> IsMe, HasAlliance, IsMyAlliance;
  Bindable<int> PowerTotal, PowerHero, PowerMilitary;

  void Refresh() override;
  int CompareTo(const PlayerPowerRankingView* other) const;

  void OnPlayerNameClicked();
  void OnAllianceNameClicked();
  void ShowPowerBreakdown();
};
