#pragma once

#include "city/activities/BuildingPage.h"
#include "engine/language/DateTime.h"
#include "engine/language/TimeSpan.h"

/// Has a building do something special for a while. After that it must recover.
class BoostDialog : public BuildingPage {
 public:
  Bindable<bool> IsReadyToActivate, IsActivePhase, IsRecoveryPhase;
  Bindable<bool> IsTimerActive;  // either of the last two
  Bindable<DateTime> PhaseStartTime, PhaseEndTime;
  Bindable<TimeSpan> ActiveDuration;  // of the next time

  void Activate();

 protected:
  struct Times {
    DateTime Start, End, RecoveryStart, RecoveryEnd;  // long ago for what never began
  };
  virtual Times TimesOf(const Entity& building) const = 0;
  virtual int SecondsActive() const = 0;
  virtual bool CanActivate(const Entity& building) const = 0;
  virtual void Request(const Ref<Entity>& building, const Callback<void(int status)>& answered) = 0;

  void Refresh() override;

 private:
  Ref<Entity> asked_;  // the server has been asked, and has not told of it since
};
