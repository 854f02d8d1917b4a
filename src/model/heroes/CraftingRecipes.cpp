/*
 * Reads recipe definitions and checks them against the player's stock. A recipe and a level give a
 * list of materials; the ownership check counts that list against the inventory, and the slot
 * query combines the check with the lookup of what a recipe makes. Nothing is stored here: every
 * answer comes from GameDefinitions and PlayerState::me at the time of the call.
 */
#include "model/heroes/CraftingRecipes.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/GlobalSettings.h"
#include "enums/ResourceClasses.h"
#include "model/player/PlayerState.h"
#include "model/player/ResourceInventoryInfo.h"

namespace {

/// At any level that the player holds it at.
bool CanCraftWith(const ResourceInventoryInfo& recipe) {
  // The index into this list is the level, so the loop starts at 1 and leaves entry 0 out.
  const std::vector<std::int32_t> amounts = recipe.GetAmountSplitByLevel(0);
  for (std::size_t level = 1; level < amounts.size(); ++level) {
    // The amount is tested first, so materials are looked up only for levels that the player
    // really holds.
    if (amounts[level] > 0 &&
        CraftingRecipes::PlayerHasRequiredMaterials(recipe.Type, int(level))) {
      return true;
    }
  }
  return false;
}

}  // namespace

TimeSpan CraftingRecipes::Duration(const CraftingRecipeDefinition& recipe) {
  // The setting is a percentage: a bonus of 20 turns 100000 ms into 100000 * (1 - 0.2) = 80000 ms.
  const float bonus = GameDefinitions::GlobalSettingAsFloat(GlobalSettings::CraftingSpeedBonus);
  return TimeSpan::FromMilliseconds(recipe.BaseDuration().TotalMilliseconds() *
                                    double(1 - bonus / 100));
}

std::vector<ResourceAmount> CraftingRecipes::GetRequiredMaterials(Resources recipe, int level) {
  const Ref<CraftingRecipeDefinition> definition = GameDefinitions::CraftingRecipes[recipe];
  const Ref<CraftingRecipeLevelDefinition> ofLevel = GameDefinitions::CraftingRecipeLevels[level];
  std::vector<ResourceAmount> materials;
  if (!definition || !ofLevel) return materials;
  for (Resources material : definition->material) {
    // A material that the definition names twice gives two entries of 1, not one of 2;
    // PlayerHasRequiredMaterials relies on this and adds them up itself.
    materials.emplace_back(material, 1, ofLevel->materialMin);
  }
  return materials;
}

bool CraftingRecipes::PlayerHasRequiredMaterials(Resources recipe, int level,
                                                 std::vector<ResourceAmount>* missing) {
  // An unknown recipe or level has an empty list of materials, which the loop below would take as
  // complete.
  if (!GameDefinitions::CraftingRecipes[recipe] || !GameDefinitions::CraftingRecipeLevels[level]) {
    return false;
  }
  bool hasAll = true;
  DictionaryWithDefault<Resources, int> needed;
  for (const ResourceAmount& one : GetRequiredMaterials(recipe, level)) {
    // This is a running count for each type. With one piece in stock and a material listed twice,
    // the first entry needs 1 and passes, the second needs 2 and is reported missing.
    needed.Set(one.Type, needed[one.Type] + 1);
    // Without a player state every material counts as missing.
    if (PlayerState::me &&
        PlayerState::me->GetResourceCurrentAmount(one.Type, one.Level, true) >= needed[one.Type]) {
      continue;
    }
    // The loop goes on after the first failure, so that the caller's list gets all that is
    // missing.
    hasAll = false;
    if (missing) missing->push_back(one);
  }
  return hasAll;
}

Ref<ResourceDefinition> CraftingRecipes::GetOutputItemResource(Resources recipe) {
  if (ResourceDefinition::ClassOf(recipe) != ResourceClasses::CraftingRecipe) return {};
  const Ref<CraftingRecipeDefinition> definition = GameDefinitions::CraftingRecipes[recipe];
  if (!definition || definition->Outputs.empty()) return {};
  // Only the first output counts, here and in GetEquipmentRecipe.
  return GameDefinitions::Resources[definition->Outputs.front().Type];
}

Ref<HeroEquipmentDefinition> CraftingRecipes::GetOutputItemEquipment(Resources recipe) {
  const Ref<ResourceDefinition> output = GetOutputItemResource(recipe);
  return output ? GameDefinitions::HeroEquipment[output->type] : nullptr;
}

Ref<ResourceDefinition> CraftingRecipes::GetEquipmentRecipe(Resources equipment) {
  if (ResourceDefinition::ClassOf(equipment) != ResourceClasses::HeroEquippable) return {};
  const Ref<CraftingRecipeDefinition> recipe =
      GameDefinitions::CraftingRecipes.FindValue([&](const Ref<CraftingRecipeDefinition>& one) {
        // Recipes without outputs must be passed over before front() is called.
        return !one->Outputs.empty() && one->Outputs.front().Type == equipment;
      });
  return recipe ? GameDefinitions::Resources[recipe->resourceType] : nullptr;
}

bool CraftingRecipes::PlayerOwnsRecipesForEquipmentSlot(EquipmentSlots slot, bool craftableOnly) {
  if (!PlayerState::me) return false;
  const Player::Resources& stock = PlayerState::me->GetResources();
  return std::any_of(stock.begin(), stock.end(), [&](const auto& entry) {
    // The stock may hold entries with an amount of zero, and these do not count as owned.
    if (entry.value->CurrentAmount <= 0) return false;
    const Ref<HeroEquipmentDefinition> output = GetOutputItemEquipment(entry.key);
    return output && output->slot == slot && (!craftableOnly || CanCraftWith(*entry.value));
  });
}
