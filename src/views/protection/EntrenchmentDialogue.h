#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

class Player;

/// How the player protects his city: every day, at once, or by a shield. What is planned or runs
/// already is shown by an EntrenchmentView for each.
class EntrenchmentDialogue : public GuiPageContent {
 public:
  Bindable<TimeSpan> EntrenchmentTotalDuration, EntrenchmentInstantDuration;
  Bindable<ResourceAmount> InstantFortifyPrice;
  Bindable<bool> IsBusy;  // with a request; others are dropped meanwhile

  // What can be done, and so which buttons there are.
  Bindable<bool> IsEntrenchmentDailyTimeSetEnabled, IsEntrenchmentDailyTimeClearEnabled,
      IsEntrenchmentDailyPhaseCancelEnabled;
  Bindable<bool> IsEntrenchmentInstantActivationEnabled,  // with an item
      IsEntrenchmentInstantActivationPurchaseEnabled, IsEntrenchmentInstantActivationInteractable;
  Bindable<bool> IsShieldTimeSetEnabled, IsShieldTimeSetInteractable, IsShieldClearEnabled,
      IsShieldCancelEnabled;
  /// Why a button can't be used; empty where it can.
  Bindable<std::string> InstantObstacle, ShieldObstacle;
  Bindable<bool> HasInstantObstacle, HasShieldObstacle;

  /// Until when the city would be safe if it were entrenched now, where the player is.
  Bindable<DateTime> EntrenchmentInstantNextEndDate;
  Bindable<bool> IsEntrenchmentInstantNextEndingToday;

  void OnSetEntrenchmentTimeButtonPressed();
  void OnRemoveDailyEntrenchmentButtonPressed();
  void OnCancelEntrenchmentButtonPressed(bool isDaily);
  void OnActivateEntrenchmentButtonPressed();
  void OnPurchaseInstantFortifyButtonPressed();
  void OnActivateShieldButtonPressed();
  void OnClearShieldButtonPressed();
  void OnCancelShieldButtonPressed();

 protected:
  void OnEnable() override;

 private:
  void ShowDurations();
  void Refresh();
  void ShowObstacles(const Player& me);
  Task FollowTime();
};
