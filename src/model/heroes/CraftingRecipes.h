#pragma once

#include <vector>

#include "definitions/ResourceAmount.h"
#include "engine/values/Ref.h"

class TimeSpan;
struct CraftingRecipeDefinition;
struct HeroEquipmentDefinition;
struct ResourceDefinition;
enum class EquipmentSlots : std::int32_t;

/// What recipes need and make. A recipe is an item of the inventory and has levels; each says how
/// good the materials must be.
struct CraftingRecipes {
  /// With the player's bonus.
  static TimeSpan Duration(const CraftingRecipeDefinition& recipe);

  /// One of each material, of the lowest level that serves; nothing for an unknown recipe or level.
  static std::vector<ResourceAmount> GetRequiredMaterials(Resources recipe, int level);
  /// One for each slot that takes it. What is missing is added to the list.
  static bool PlayerHasRequiredMaterials(Resources recipe, int level,
                                         std::vector<ResourceAmount>* missing = nullptr);

  /// None for what is no recipe.
  static Ref<ResourceDefinition> GetOutputItemResource(Resources recipe);
  static Ref<HeroEquipmentDefinition> GetOutputItemEquipment(Resources recipe);
  /// The recipe that makes this equipment, if there is one.
  static Ref<ResourceDefinition> GetEquipmentRecipe(Resources equipment);
  static bool PlayerOwnsRecipesForEquipmentSlot(EquipmentSlots slot, bool craftableOnly);
};
