#pragma once

#include <vector>

#include "engine/values/Ref.h"

struct CraftingRecipeDefinition;
struct CraftingRecipeLevelDefinition;

/// What the player has put into the forge so far.
struct CraftingChoice {
  Ref<CraftingRecipeDefinition> recipe;
  Ref<CraftingRecipeLevelDefinition> recipeLevel;
  std::vector<int> materialLevels;  // of the slots that are filled
  int catalystLevel = 0;            // of the piece that is given up for it; 0 without one
  bool operator==(const CraftingChoice&) const = default;
};

/// How likely the piece is to be of each level, from 1, as fractions that make up a hundred percent
/// when each is rounded. For show: the server decides. Empty without a recipe.
std::vector<float> CalculateCraftingChances(const CraftingChoice& choice);
