#pragma once

#include <string>
#include <vector>

#include "definitions/ResourceAmount.h"
#include "net/PlayerOrder.h"

/// Uses up items that the player has: opens packs, begins buffs, prolongs his VIP time. What they
/// gave is shown by a dialog. He waits until the server has answered.
struct ItemUse {
  /// While it is open, one of the item is being used.
  static PlayerOrder OrderOf(Resources item);

  /// Asks how many where there are several.
  static void Choose(Resources item);
  /// Asks first if some of what they hold would be lost. Never more than the player has.
  static void Use(const std::vector<ResourceAmount>& items);

  /// Items of this class are used up by what they do.
  static bool IsConsumable(Resources item);
  /// The names of the buffs that run and that this one does not go with.
  static std::string NamesOfBlocking(Resources buff);
};
