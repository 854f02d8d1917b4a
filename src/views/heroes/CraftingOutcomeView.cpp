/*
 * Turns the present choice in the forge into values for binders: up to three possible pieces,
 * their chances, and the price of skipping the wait. Show() is the entry and refreshes all of it.
 * While the player is picking, the confirmed chances stand still and serve as the base for the
 * differences shown.
 */
#include "views/heroes/CraftingOutcomeView.h"

#include <algorithm>
#include <cmath>

#include "definitions/HeroDefinitions.h"
#include "engine/language/TimeSpan.h"
#include "engine/objects/Members.h"
#include "enums/Resources.h"
#include "model/heroes/CraftingChances.h"
#include "model/heroes/CraftingRecipes.h"
#include "model/heroes/Equipment.h"
#include "model/player/PremiumPrice.h"

MEMBERS(CraftingOutcomeView, ChanceOfValidOutputLevels, ConfirmedChanceOfValidOutputLevels,
        OutcomeChanceDeltas, ValidOutputs, SelectedSkipCost)
ENUM_MEMBERS(CraftingOutcomeView::Quality, Worst, Middle, Best)

namespace {

// The chances are fractions, so this is one percentage point.
constexpr float kWorthTelling = 0.01f;

int PriceOf(const Ref<CraftingRecipeDefinition>& recipe) {
  if (!recipe) return 0;
  return PremiumPrice::Of(Resources::Duration,
                          float(CraftingRecipes::Duration(*recipe).TotalSeconds()));
}

}  // namespace

/// One level may be all that can come of it, or two.
void CraftingOutcomeView::ShowOutputs(const CraftingChoice& choice) {
  // An incomplete choice leaves the pieces from before in place.
  if (!choice.recipe || !choice.recipeLevel || choice.recipe->Outputs.empty()) return;
  const Resources type = choice.recipe->Outputs.front().Type;
  const auto [lowest, highest] = choice.recipeLevel->GetDefinedOutputLevelRange();
  for (Quality quality : {Quality::Worst, Quality::Middle, Quality::Best}) {
    // Capped at the highest level, so several qualities may show the same piece: a range of 2 to 3
    // gives levels 2, 3 and 3.
    const int level = std::min(lowest + int(quality), highest);
    const Ref<Equipment>& shown = ValidOutputs[quality];
    // A piece that already fits is kept, so its binders go on with the same object.
    if (shown && shown->Type == type && shown->Level == level) continue;
    const auto planned = New<Equipment>(type, level);
    // Marks the piece as a mere prospect, which EquipmentView reads to tell it from real
    // equipment.
    planned->IsPlanned = true;
    ValidOutputs[quality] = planned;
  }
}

void CraftingOutcomeView::Show(const CraftingChoice& choice, bool picking) {
  ShowOutputs(choice);
  const std::vector<float> chances = CalculateCraftingChances(choice);
  // The recipe level is read only if there are chances.
  const int lowest = chances.empty() ? 0 : choice.recipeLevel->GetDefinedOutputLevelRange().lowest;
  SelectedSkipCost = ResourceAmount::Gold(PriceOf(choice.recipe));
  for (Quality quality : {Quality::Worst, Quality::Middle, Quality::Best}) {
    Bindable<float>& chance = ChanceOfValidOutputLevels[quality];
    // The chances are indexed by level, starting at level 1. With a lowest level of 3 the three
    // qualities read the entries 2, 3 and 4.
    const std::size_t index = std::size_t(std::max(lowest - 1, 0)) + std::size_t(quality);
    if (index < chances.size()) chance = chances[index];
    Bindable<float>& confirmed = ConfirmedChanceOfValidOutputLevels[quality];
    // Outside of picking both values are equal, which brings the difference below to 0.
    if (!picking) confirmed = chance;
    const float change = chance - confirmed;
    // From 0.30 to 0.35 the difference is told as 0.05; from 0.30 to 0.305 it is told as 0.
    OutcomeChanceDeltas[quality] = std::abs(change) < kWorthTelling ? 0 : change;
  }
}
