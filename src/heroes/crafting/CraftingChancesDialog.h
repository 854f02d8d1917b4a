#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

class CraftingOutcomeView;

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
