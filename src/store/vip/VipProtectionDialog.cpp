/*
 * Shows the daily login experience and the time since the last login, both read from the player's
 * VIP state when the dialog opens. Without that state both are zero.
 */
#include "store/vip/VipProtectionDialog.h"

#include "engine/objects/Members.h"
#include "model/player/PlayerState.h"
#include "model/player/VipState.h"
#include "net/ServerTime.h"

MEMBERS(VipProtectionDialog, CurrentXpPerDay, TimeSinceLastLogin)

namespace {

/// As the calendar counts, once the day after the login is over.
TimeSpan TimeSince(DateTime login) {
  const DateTime now = ServerTime::CurrentTime();
  const DateTime endOfDay = login.Date() + TimeSpan::FromDays(1) - TimeSpan::FromSeconds(1);
  const TimeSpan sinceThen = now - endOfDay;
  // Login on the 1st at 22:00: on the 2nd at 10:00 it gives 12 hours; on the 3rd at 10:00, 1 day
  // and 10 hours have passed since midnight, which gives 1 + 1 = 2 days.
  return sinceThen > TimeSpan::FromDays(1) ? TimeSpan::FromDays(sinceThen.Days() + 1) : now - login;
}

}  // namespace

void VipProtectionDialog::OnShow(const GuiPageParameters&) {
  const Ref<VipState> state = PlayerState::me ? PlayerState::me->VipState : nullptr;
  CurrentXpPerDay = state ? state->CalculateDailyLoginXp() : 0;
  TimeSinceLastLogin = state ? TimeSince(state->LastLoginDate) : TimeSpan();
}
