#pragma once

#include <vector>

#include "model/bases/Base.h"
#include "model/squads/Squad.h"

/// Where a base has a squad, or will have one at a level of the building that opens the place.
struct SquadPlace {
  Ref<::Base> Base;  // none for a squad that is shown by itself
  Ref<::Squad> Squad;
  int LockedLevel = 0;
  bool operator==(const SquadPlace&) const = default;

  /// All of a base, in their order. The squad of the arena is none of them.
  static std::vector<Ref<SquadPlace>> Of(const Ref<::Base>& base);
};
