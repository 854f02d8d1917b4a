#pragma once

#include <string>
#include <vector>

#include "definitions/ResourceAmount.h"
#include "engine/values/Callback.h"
#include "engine/values/Ref.h"

class Equipment;
class ResourceInventoryInfo;
enum class EquipmentSlots : std::int32_t;

/// For s_menu_crafting, where the player prepares a craft.
struct CraftingPageParameters {
  EquipmentSlots Slot{};              // 0: as the page was
  Ref<ResourceInventoryInfo> Recipe;  // that he begins with
  bool operator==(const CraftingPageParameters&) const = default;
};

/// For s_menu_crafting_equipment: the pieces for one slot.
struct CraftingEquipmentPageParameters {
  EquipmentSlots Slot{};
  std::string SpecificEquipmentId{};  // that the list is scrolled to
  bool operator==(const CraftingEquipmentPageParameters&) const = default;
};

/// For s_dialog_crafting_equipment_recipe_info: a plan or a piece of equipment.
struct CraftingEquipmentRecipeInfoDialogParameters {
  Ref<ResourceInventoryInfo> ItemInfo;  // goes with the player, who steps from one to the next
  /// The entries between which he can step, asked for again whenever he does. Without them there is
  /// only the one.
  Callback<std::vector<Ref<ResourceInventoryInfo>>()> AllItems{};
  Callback<void()> OnClose{};
  Ref<Equipment> Bookmark{};  // in place of all that: a piece that somebody shared
  bool operator==(const CraftingEquipmentRecipeInfoDialogParameters&) const = default;
};

/// For s_dialog_crafting_material_info, where materials are fused.
struct CraftingMaterialInfoDialogParameters {
  ResourceAmount Material;              // and its level
  Ref<ResourceInventoryInfo> ItemInfo;  // that the player has seen then; none from the forge
  Callback<void()> OnClose{};
  bool operator==(const CraftingMaterialInfoDialogParameters&) const = default;
};

/// For s_dialog_crafting_complete.
struct CraftingCompleteDialogParameters {
  std::vector<ResourceAmount> CraftedItems;
  std::vector<std::string> EquipmentIds;  // the main piece first
  bool operator==(const CraftingCompleteDialogParameters&) const = default;
};
