#include "model/heroes/CraftingChances.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/GlobalSettings.h"

namespace {

using Chances = std::vector<float>;

/// All together they make 1, unless there is no chance at all.
void Normalise(Chances& chances) {
  const float sum = std::accumulate(chances.begin(), chances.end(), 0.0f);
  if (sum == 0) return;
  for (float& chance : chances) chance = chance / sum;
}

/// Materials make their own level likelier, the best ones the highest that the recipe knows.
void AddMaterials(Chances& chances, const CraftingChoice& choice) {
  const float gain =
      GameDefinitions::GlobalSettingAsFloat(GlobalSettings::CraftingOutputLevelGainPerMaterial);
  for (std::size_t i = 0; i < chances.size(); ++i) {
    if (chances[i] <= 0) continue;
    const auto count = std::ranges::count_if(choice.materialLevels, [&](int level) {
      return std::min(level, choice.recipeLevel->materialMax) == int(i + 1);
    });
    chances[i] += gain / 100 * float(count);
  }
}

/// What a catalyst so many levels above the recipe's lowest adds to the three highest levels, the
/// highest one last.
std::array<float, 3> CatalystGains(int levelsAbove) {
  auto setting = [](GlobalSettings name) {
    return GameDefinitions::GlobalSettingAsFloat(name) / 100;
  };
  const float low = setting(GlobalSettings::CraftingOutputCatalystChanceModifierLow);
  const float medium = setting(GlobalSettings::CraftingOutputCatalystChanceModifierMed);
  const float high = setting(GlobalSettings::CraftingOutputCatalystChanceModifierHigh);
  switch (levelsAbove) {
    case 0:
      return {medium, 0, 0};
    case 1:
      return {low, medium, 0};
    case 2:
      return {low, medium, high};
  }
  return {};
}

void AddCatalyst(Chances& chances, const CraftingChoice& choice) {
  const CraftingRecipeLevelDefinition& recipe = *choice.recipeLevel;
  const auto [lowest, highest] = recipe.GetDefinedOutputLevelRange();
  if (highest == 0) return;
  const int level = std::min(choice.catalystLevel, recipe.materialMax);
  const std::array<float, 3> gains = CatalystGains(std::max(0, level - recipe.materialMin));
  for (int below = 0; below < 3 && highest - below >= lowest; ++below) {
    float& chance = chances[std::size_t(highest - below - 1)];
    chance = std::max(0.0f, chance + gains[std::size_t(2 - below)]);
  }
  Normalise(chances);
}

/// The level in the middle takes what rounding has lost or won.
void MakeUpAHundredPercent(Chances& chances, int middle) {
  int percents = 0;
  for (float chance : chances) percents += RoundToInt(chance * 100);
  if (percents == 0 || middle < 0 || middle >= int(chances.size())) return;
  chances[std::size_t(middle)] += float(100 - percents) * 0.01f;
}

}  // namespace

std::vector<float> CalculateCraftingChances(const CraftingChoice& choice) {
  if (!choice.recipeLevel) return {};
  Chances chances = choice.recipeLevel->outputChances;
  AddMaterials(chances, choice);
  Normalise(chances);
  if (choice.catalystLevel > 0) AddCatalyst(chances, choice);
  MakeUpAHundredPercent(chances, choice.recipeLevel->materialMin);
  return chances;
}
