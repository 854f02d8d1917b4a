/*
 * Turns the local player's data for one entrenchment type into values and flags to show. Refresh
 * rebuilds them from PlayerState: at once when enabled, on player updates and on a timer. Nothing
 * is kept between two refreshes except what the bindings hold.
 */
#include "views/protection/EntrenchmentView.h"

#include "core/CoroutineUtils.h"
#include "engine/objects/Members.h"
#include "engine/values/EnumInfo.h"
#include "enums/EntrenchmentPhaseTypes.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"

MEMBERS(EntrenchmentView, type, StartDate, EndDate, PhaseEndDate, IsStartingToday,
        IsStartingTomorrow, IsEndingToday, IsScheduled, IsRenewing, IsPreparingPhase, IsActivePhase,
        IsRecoveryPhase, IsAnyPhase)
ENUM_MEMBERS(Player::EntrenchmentDisplayTypes, AnyEntrenchment, Daily, Instant, Shield)

void EntrenchmentView::OnEnable() {
  Listen(PlayerState::_onUpdateMe, &EntrenchmentView::Refresh);
  StartTask(Every(1, [this] { Refresh(); }));  // nobody tells that a new day has begun
  Refresh();
}

bool EntrenchmentView::IsToday(DateTime local) {
  return local.DayOfYear() == ServerTime::CurrentTime().ToLocalTime().DayOfYear();
}

void EntrenchmentView::Refresh() {
  using enum EntrenchmentPhaseTypes;
  // Without a player the bindings keep their last values.
  if (!PlayerState::me) return;
  const Player& me = *PlayerState::me;
  StartDate = me.GetEntrenchmentLocalTime(type, true);
  EndDate = me.GetEntrenchmentLocalTime(type, false);
  IsStartingToday = IsToday(*StartDate);
  IsEndingToday = IsToday(*EndDate);
  PhaseEndDate = me.GetCurrentEntrenchmentPhaseEndTime(type);
  IsScheduled = me.IsEntrenchmentScheduled(type);
  // A start on 1 January less a day is 31 December, so this also holds over the turn of the year.
  IsStartingTomorrow = IsScheduled && IsToday(*StartDate - TimeSpan{TimeSpan::kDay});
  IsRenewing = me.IsEntrenchmentRenewing(type);
  const EntrenchmentPhaseTypes phase = me.GetCurrentEntrenchmentPhaseType(type);
  IsPreparingPhase = phase == Preparation;
  IsActivePhase = phase == Active;
  IsRecoveryPhase = phase == Recovery || phase == Cooldown;
  // Both None and the enum's zero value count as no phase.
  IsAnyPhase = phase != None && phase != EntrenchmentPhaseTypes();
}
