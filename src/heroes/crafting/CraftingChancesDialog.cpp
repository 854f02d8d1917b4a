#include <algorithm>

#include "definitions/HeroDefinitions.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "model/heroes/CraftingChances.h"
#include "ui/pages/GuiPageContent.h"
#include "views/heroes/CraftingOutcomeView.h"

namespace {

/// How likely each result of a craft is, and what the player could do to make the best one
/// likelier. It is opened with his CraftingChoice.
class CraftingChancesDialog : public GuiPageContent {
 public:
  Handle<CraftingOutcomeView> outcome;

  Bindable<int> MaxMaterialLevel;  ///< what is better does not help any more
  Bindable<bool> NeedsBetterMaterials, NeedsCatalyst, NeedsBetterCatalyst;
  Bindable<bool> IsMaxed;  ///< it can't be made likelier

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};

}  // namespace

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
