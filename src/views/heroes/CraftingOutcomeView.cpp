#include "views/heroes/CraftingOutcomeView.h"

#include <cmath>

#include "definitions/HeroDefinitions.h"
#include "engine/language/TimeSpan.h"
#include "engine/objects/Members.h"
#include "enums/Resources.h"
#include "model/heroes/CraftingChances.h"
#include "model/heroes/CraftingRecipes.h"
#include "model/player/PremiumPrice.h"

MEMBERS(CraftingOutcomeView, ChanceOfValidOutputLevels, ConfirmedChanceOfValidOutputLevels,
        OutcomeChanceDeltas, SelectedSkipCost)
ENUM_MEMBERS(CraftingOutcomeView::Quality, Worst, Middle, Best)

namespace {

constexpr float kWorthTelling = 0.01f;

int PriceOf(const Ref<CraftingRecipeDefinition>& recipe) {
  if (!recipe) return 0;
  return PremiumPrice::Of(Resources::Duration,
                          float(CraftingRecipes::Duration(*recipe).TotalSeconds()));
}

}  // namespace

void CraftingOutcomeView::Show(const CraftingChoice& choice, bool picking) {
  const std::vector<float> chances = CalculateCraftingChances(choice);
  const int lowest = chances.empty() ? 0 : choice.recipeLevel->GetDefinedOutputLevelRange().lowest;
  SelectedSkipCost = ResourceAmount::Gold(PriceOf(choice.recipe));
  for (Quality quality : {Quality::Worst, Quality::Middle, Quality::Best}) {
    Bindable<float>& chance = ChanceOfValidOutputLevels[quality];
    const std::size_t index = std::size_t(std::max(lowest - 1, 0)) + std::size_t(quality);
    if (index < chances.size()) chance = chances[index];
    Bindable<float>& confirmed = ConfirmedChanceOfValidOutputLevels[quality];
    if (!picking) confirmed = chance;
    const float change = chance - confirmed;
    OutcomeChanceDeltas[quality] = std::abs(change) < kWorthTelling ? 0 : change;
  }
}
