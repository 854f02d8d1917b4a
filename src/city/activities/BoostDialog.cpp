/*
 * Sorts a building's boost into active, recovering or idle by holding the subclass's times against
 * the server's clock, and lets the player start it. Activate remembers the building it asked for
 * and hands the request to the subclass; readiness then stays off until the times show a phase or
 * the request fails.
 */
#include "city/activities/BoostDialog.h"

#include "engine/objects/Members.h"
#include "net/AckStatus.h"
#include "net/ServerTime.h"

MEMBERS(BoostDialog, IsReadyToActivate, IsActivePhase, IsRecoveryPhase, IsTimerActive,
        PhaseStartTime, PhaseEndTime, ActiveDuration, Activate)

void BoostDialog::Refresh() {
  const Ref<Entity> building = Building;
  if (!building) return;
  const DateTime now = ServerTime::CurrentTime();
  const Times times = TimesOf(*building);
  IsActivePhase = times.End > now;
  IsRecoveryPhase = !IsActivePhase && times.RecoveryEnd > now;
  IsTimerActive = IsActivePhase || IsRecoveryPhase;
  // A running phase shows that the server's news has arrived, so the mark has done its work.
  if (IsTimerActive) asked_ = nullptr;
  IsReadyToActivate = asked_ != building && CanActivate(*building);
  PhaseStartTime = IsActivePhase ? times.Start : times.RecoveryStart;
  PhaseEndTime = IsActivePhase ? times.End : times.RecoveryEnd;
  ActiveDuration = TimeSpan::FromSeconds(SecondsActive());
}

void BoostDialog::Activate() {
  if (!IsReadyToActivate) return;
  // Set before Refresh, which then clears IsReadyToActivate, so a second tap sends no second
  // request.
  asked_ = Building;
  Refresh();
  Request(Building, {this, [this](int status) {
                       if (!IsHandled(status)) asked_ = nullptr;
                       Refresh();
                     }});
}
