#pragma once

#include "heroes/crafting/CraftingPage.h"
#include "views/resources/ResourceInventoryView.h"

/// A place for one of the plan's materials: what lies there or, where the player has nothing that
/// serves, what is missing.
class CraftingPageMaterialSlotView : public ResourceInventoryView {
 public:
  CraftingMaterialSlot slot{};

  Bindable<bool> SlotActive;  ///< the plan uses it
  Bindable<bool> Missing;
  Bindable<bool> SlotSelected;        ///< the player is exchanging what lies there
  Bindable<bool> PickingAnotherSlot;  ///< or something else

  /// For a button.
  void OnClick();

 protected:
  void OnEnable() override;

 private:
  void Follow();

  Handle<CraftingPage> page_;
};
