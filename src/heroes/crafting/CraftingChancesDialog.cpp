#include "heroes/crafting/CraftingChancesDialog.h"

#include <algorithm>

#include "definitions/HeroDefinitions.h"
#include "engine/objects/Members.h"
#include "model/heroes/CraftingChances.h"
#include "views/heroes/CraftingOutcomeView.h"

MEMBERS(CraftingChancesDialog, outcome, MaxMaterialLevel, NeedsBetterMaterials, NeedsCatalyst,
        NeedsBetterCatalyst, IsMaxed)

void CraftingChancesDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* choice = parameters.As<CraftingChoice>();
  if (!choice || !choice->recipeLevel) return;
  const int best = choice->recipeLevel->materialMax;
  MaxMaterialLevel = best;
  NeedsBetterMaterials =
      std::ranges::any_of(choice->materialLevels, [=](int l) { return l < best; });
  NeedsCatalyst = choice->catalystLevel == 0;
  NeedsBetterCatalyst = !NeedsCatalyst && choice->catalystLevel < best;
  IsMaxed = !NeedsBetterMaterials && !NeedsCatalyst && !NeedsBetterCatalyst;
  outcome->Show(*choice, false);
}
