#pragma once

#include "definitions/ResourceAmount.h"

/// For s_dialog_loot_chest_reward: what came out of a chest or of something that was taken apart.
struct LootChestRewardDialogParameters {
  Resources LootChestType{};
  std::vector<ResourceAmount> LootGained;
  bool operator==(const LootChestRewardDialogParameters&) const = default;
};

/// For s_dialog_loot_info.
struct LootInfoDialogParameters {
  Resources ResourceType{};
  bool operator==(const LootInfoDialogParameters&) const = default;
};
