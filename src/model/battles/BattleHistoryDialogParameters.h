#pragma once

#include <string>

#include "engine/values/Ref.h"

class Tile;

/// For s_dialog_battle_history: the battles on a tile, or those in a contest of the arena.
struct BattleHistoryDialogParameters {
  Ref<Tile> tileData;
  std::string contestId;
  bool operator==(const BattleHistoryDialogParameters&) const = default;
};
