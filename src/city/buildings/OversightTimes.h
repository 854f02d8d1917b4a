#pragma once

#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"

class Entity;

/// How far the oversight of a building is, for widgets: it makes the building yield more for a
/// while.
struct OversightTimes {
  Bindable<bool> CanOversight;         // such buildings can be overseen
  Bindable<bool> IsOversightUnLocked;  // and this one has the level for it
  Bindable<bool> IsOversightActive, IsOversightCooldown;
  Bindable<DateTime> OversightStartTime, OversightEndTime, OversightCooldownEndTime;

  /// Nothing for a missing building.
  void ShowOversight(const Entity* building);
};
