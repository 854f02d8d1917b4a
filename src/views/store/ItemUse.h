#pragma once

#include <string>
#include <vector>

#include "definitions/ResourceAmount.h"
#include "engine/values/Callback.h"

/// Uses up items that the player has: opens packs, begins buffs, prolongs his VIP time. What they
/// gave is shown by a dialog.
struct ItemUse {
  /// From the request until its acknowledgement. The player waits meanwhile.
  Callback<void()> begun, ended;

  /// Asks how many where there are several.
  void Choose(Resources item) const;
  /// Asks first if some of what they hold would be lost. Never more than the player has.
  void Use(const std::vector<ResourceAmount>& items) const;

  /// Items of this class are used up by what they do.
  static bool IsConsumable(Resources item);
  /// The names of the buffs that run and that this one does not go with.
  static std::string NamesOfBlocking(Resources buff);
};
