#pragma once

#include <cstdint>
#include <limits>

/// How much of the game has to be on the device: a tier is made of all bundles whose priority is
/// below its bound. Low priorities are needed first; those up to 1 are loaded before anything else.
namespace BundleTiers {

inline constexpr std::int32_t kEverything = std::numeric_limits<std::int32_t>::max();
/// Where the download begins.
inline constexpr std::int32_t kFirstPriority = 2;
/// Bundles from here on do not come with the application.
inline constexpr std::int32_t kShippedBundlePriority = 100;

constexpr std::int32_t BundleTierPriority(int tier) {
  constexpr std::int32_t kBounds[] = {0, 2, 50, 100, 150};
  if (tier < 1) return 0;
  return tier > 4 ? kEverything : kBounds[tier];
}

/// Of the asset list in force.
int BundleCount(std::int32_t belowPriority);
inline int GetNumberOfBundlesForTier(int tier) { return BundleCount(BundleTierPriority(tier)); }

}  // namespace BundleTiers
