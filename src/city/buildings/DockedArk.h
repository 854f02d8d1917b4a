#pragma once

#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"

class Entity;

/// The ark that belongs to a dock, for widgets.
struct DockedArk {
  Bindable<bool> ArkDocked, CanDeployArk, IsUpgrading;
  Bindable<bool> IsArkRepairing;  // it is docked, and must wait until it can leave
  Bindable<DateTime> ArkCompleteRepairEndTime;

  /// None for what is no dock, or for a missing building.
  void ShowArk(const Entity* building);
};
