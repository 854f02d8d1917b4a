#pragma once

#include "ui/pages/GuiPageContent.h"
#include "views/heroes/EquipmentView.h"

/// A place on the player's hero, with what the forge can make for it.
class CraftingSlotView : public EquipmentSlotView {
 public:
  Bindable<bool> HasCraftableRecipes;  ///< plans, and the materials for one

  void Refresh() override;
  /// For a button.
  void OpenCraftingPage();

 protected:
  void OnEnable() override;
};

/// The forge: what the hero wears, and what is being made for him. What is ready is shown at once.
class CraftingMainMenuPage : public GuiPageContent {
 public:
  /// Not to where the player has prepared the craft.
  void GoBack();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
};
