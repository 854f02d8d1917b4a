/*
 * Picks the one protection of the player that matters most and spreads its kind, phase and end
 * over the fields for widgets. MostImportant weighs the daily, instant and shield kinds against
 * each other, and Refresh derives every flag, the colour and the icon from that single result. It
 * runs with the base view's timer and on each update of the player.
 */
#include "city/buildings/panels/EntranceGateSimpleView.h"

#include "enums/EntrenchmentPhaseTypes.h"
#include "model/player/PlayerState.h"

MEMBERS(EntranceGateSimpleView, entrenchmentIcon, preparationColour, activeColour, recoveryColour,
        IsPhaseActive, IsPreparationPhase, IsEntrenchmentActivePhase, IsShieldActivePhase,
        IsRecoveryPhase, IsRecoveryInstantPhase, EntrenchmentPhaseEndTime, PhaseColour,
        EntrenchmentTypeIcon)

namespace {

using Kind = Player::EntrenchmentDisplayTypes;
using Phase = EntrenchmentPhaseTypes;

// The defaults stand for no protection: their end is the latest possible, so a real one with an
// earlier end replaces them.
struct Protection {
  Kind kind = Kind::AnyEntrenchment;
  Phase phase = Phase::None;
  DateTime end = DateTime::Max;

  // An active one that ends at 18:00 beats a preparation that ends at 12:00; of two active ones
  // the earlier end wins. Equal ends give false, so the kind examined first stays.
  bool ComesBefore(const Protection& other) const {
    const bool isActive = phase == Phase::Active, otherIs = other.phase == Phase::Active;
    return isActive != otherIs ? isActive : end < other.end;
  }
};

Protection MostImportant(const Player& me) {
  Protection chosen;
  for (const Kind kind : {Kind::Daily, Kind::Instant, Kind::Shield}) {
    const Protection one{kind, me.GetCurrentEntrenchmentPhaseType(kind),
                         me.GetCurrentEntrenchmentPhaseEndTime(kind)};
    // A cooldown protects nothing and is passed over like no phase at all.
    const bool counts = one.phase != Phase::None && one.phase != Phase::Cooldown;
    if (counts && one.ComesBefore(chosen)) chosen = one;
  }
  return chosen;
}

}  // namespace

void EntranceGateSimpleView::OnEnable() {
  AdditionalBuildingInfoView::OnEnable();
  Listen(PlayerState::_onUpdateMe, &EntranceGateSimpleView::Refresh);
}

void EntranceGateSimpleView::Refresh() {
  AdditionalBuildingInfoView::Refresh();
  // Until the player is known, the fields keep what they had.
  if (!PlayerState::me) return;
  const auto [kind, phase, end] = MostImportant(*PlayerState::me);
  const bool isShield = kind == Kind::Shield, isInstant = kind == Kind::Instant;
  IsPhaseActive = phase != Phase::None;
  IsPreparationPhase = phase == Phase::Preparation;
  IsShieldActivePhase = phase == Phase::Active && isShield;
  IsEntrenchmentActivePhase = phase == Phase::Active && !isShield;
  IsRecoveryPhase = phase == Phase::Recovery && !isInstant;
  IsRecoveryInstantPhase = phase == Phase::Recovery && isInstant;
  EntrenchmentPhaseEndTime = end;
  // The recovery colour also serves when there is no phase; IsPhaseActive tells the two apart.
  PhaseColour = IsPreparationPhase       ? preparationColour
                : phase == Phase::Active ? activeColour
                                         : recoveryColour;
  if (isShield) {
    EntrenchmentTypeIcon.SetCRC(PlayerState::me->GetEntrenchmentResourceSpriteCRC(kind));
  } else {
    EntrenchmentTypeIcon = entrenchmentIcon;
  }
}
