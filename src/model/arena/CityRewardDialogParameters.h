#pragma once

#include <vector>

#include "definitions/ResourceAmount.h"
#include "engine/values/Ref.h"

class ArenaContest;
class Entity;
enum class CityTiles : std::int32_t;

/// For s_dialog_city_reward: what a contest of the arena gives, a building that has something for
/// the player, or just some resources. The first of them counts.
struct CityRewardDialogParameters {
  Ref<ArenaContest> Contest{};
  Ref<::Entity> Entity{};
  CityTiles Tile{};  // the building's slot
  std::vector<ResourceAmount> DirectResources{};
  bool operator==(const CityRewardDialogParameters&) const = default;
};
