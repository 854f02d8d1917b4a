#include "heroes/crafting/CraftingPage.h"
#include "views/resources/ResourceInventoryView.h"

namespace {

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

}  // namespace

MEMBERS(CraftingPageMaterialSlotView, slot, SlotActive, Missing, SlotSelected, PickingAnotherSlot,
        OnClick)

void CraftingPageMaterialSlotView::OnEnable() {
  ResourceInventoryView::OnEnable();
  page_ = Object().GetInParents<CraftingPage>();
  Listen(std::tie(page_->SelectedMaterials[slot], page_->RequiredMaterials[slot],
                  page_->SelectedPickingSlot, page_->Picking),
         &CraftingPageMaterialSlotView::Follow);
}

void CraftingPageMaterialSlotView::Follow() {
  const Ref<ResourceInventoryInfo>& needed = page_->RequiredMaterials[slot];
  const Ref<ResourceInventoryInfo>& taken = page_->SelectedMaterials[slot];
  SetItem(taken ? taken : needed);
  SlotActive = bool(needed);
  Missing = needed && !taken;
  SlotSelected = needed && page_->SelectedPickingSlot == slot;
  PickingAnotherSlot = page_->Picking && !SlotSelected;
}

void CraftingPageMaterialSlotView::OnClick() { page_->StartPickingMaterials(slot); }
