/*
 * Fixed lists of resource classes and a compile-time search over them, by which callers learn
 * whether an item's class belongs to a list.
 */
#pragma once

#include <algorithm>

#include "enums/ResourceClasses.h"

/// Which classes of items the store's pages keep together, or leave to others.
struct StoreMappings {
  static constexpr ResourceClasses ResourceClassesItemStoreIgnores[] = {
      ResourceClasses::VipXp, ResourceClasses::VipTime, ResourceClasses::StatBuff};
  static constexpr ResourceClasses ResourceClassesStoreHubIgnores[] = {ResourceClasses::VipXp,
                                                                       ResourceClasses::VipTime};
  static constexpr ResourceClasses SpeedupResourceClasses[] = {
      ResourceClasses::SpeedUp, ResourceClasses::ProductionSpeedUp,
      ResourceClasses::ProductionSpeedUpPercent};

  // A linear search: StatBuff is found in the item store's list, but not in the store hub's.
  static constexpr bool Has(const auto& classes, ResourceClasses type) {
    return std::ranges::find(classes, type) != std::end(classes);
  }
};
