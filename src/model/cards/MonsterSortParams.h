#pragma once

#include "enums/MonsterSortTypes.h"

/// By what a list of monsters is sorted: the first key that tells two cards apart decides. Whoever
/// lets the player change it shares it by a Ref.
struct MonsterSortParams {
  MonsterSortTypes Sort1stType = MonsterSortTypes::Level;
  bool Sort1stDecending = true;
  MonsterSortTypes Sort2ndType = MonsterSortTypes::Rarity;
  bool Sort2ndDecending = true;
  MonsterSortTypes Sort3rdType = MonsterSortTypes::Race;
  bool Sort3rdDecending = true;

  bool operator==(const MonsterSortParams&) const = default;
};
