#pragma once

#include "views/resources/ResourceInventoryView.h"

enum class EquipmentSlots : std::int32_t;

/// One level of a plan that the player has, and whether he has the materials for it.
class CraftingRecipeView : public ResourceInventoryView {
 public:
  Bindable<bool> HasRequiredMaterials;
  Bindable<std::string> MissingMaterials;  ///< their names
  Bindable<std::string> MaterialLevel;     ///< "3+": that they need at least

  void Refresh() override;

 protected:
  void OnStockChanged(const std::vector<Resources>&) override { Refresh(); }
};

/// The player's plans, level by level.
class CraftingRecipeListView : public LevelledResourceInventoryListView {
 public:
  /// Leaves only those that make equipment for this place, or no equipment; 0 for all.
  void SetTargetSlot(EquipmentSlots slot);

 protected:
  bool SharedShouldInclude(const ResourceInventoryInfo& stock) override;

 private:
  EquipmentSlots slot_{};
};
