#pragma once

#include "definitions/ResourceAmount.h"
#include "views/cards/CardDetailStatView.h"

class Monster;

/// Lets the player spend a monster's points on its stats, or take them all back. What he assigns
/// counts once he applies it.
class CardStatsView : public NetworkItemView<ItemView<Ref<Card>>> {
 public:
  /// Asks the server what the stats are made of: after so many seconds, so that whoever leafs
  /// through cards does not ask about each.
  bool RequestStartingStats = false;
  float RequestStatsDelayTime = 1;

  DictionaryWithNew<::Stats, Bindable<float>> CurrentValues, FutureValues;
  DictionaryWithNew<::Stats, Bindable<int>> PointsAssigned;
  Bindable<int> TotalPointsAssigned, PointsAvailable;
  Bindable<bool> HasPoints;                   ///< some are left to assign
  Bindable<int> TotalPointsAssignedLifetime;  ///< what taking them back would bring
  Bindable<bool> CanResetStats;
  Bindable<int> NumberOfResetTokensOwned;  ///< each pays for taking them back once
  Bindable<bool> HasResetToken;
  Bindable<ResourceAmount> PremiumCost;  ///< of doing so without one

  void Refresh() override;
  /// No fewer than none, and no more than there are.
  void ModifyPoints(::Stats stat, int increment);

  void ShowStatPointsDialog();
  void ShowResetDialog();
  void ApplyStatPoints();
  // These two ask the player first.
  void ResetStatPointsSoft();
  void ResetStatPointsPremium();

 protected:
  void OnEnable() override;

 private:
  Ref<Monster> Free() const;
  void ShowBusy();
  void ShowPoints();
  Task RequestLater();
  void ResetStatPoints(bool premium);

  Ref<Card> shown_;
  TaskHandle request_;
};
