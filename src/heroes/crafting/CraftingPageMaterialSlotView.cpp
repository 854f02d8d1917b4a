#include "heroes/crafting/CraftingPageMaterialSlotView.h"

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
