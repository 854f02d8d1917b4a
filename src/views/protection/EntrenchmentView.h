#pragma once

#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "model/player/Player.h"

/// How far one kind of protection of the local player's city is.
class EntrenchmentView : public Component {
 public:
  Player::EntrenchmentDisplayTypes type{};

  Bindable<DateTime> StartDate, EndDate;  // where the player is
  Bindable<DateTime> PhaseEndDate;        // by the server's clock
  Bindable<bool> IsStartingToday, IsStartingTomorrow, IsEndingToday;
  Bindable<bool> IsScheduled;  // it has a start
  Bindable<bool> IsRenewing;   // it comes back every day
  Bindable<bool> IsPreparingPhase, IsActivePhase;
  Bindable<bool> IsRecoveryPhase;  // of a shield: it cools down
  Bindable<bool> IsAnyPhase;

  /// A moment as the player's clock shows it.
  static bool IsToday(DateTime local);

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};
