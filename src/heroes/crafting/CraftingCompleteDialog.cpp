/*
 * Shows the crafted piece whose id came with the page and can lead on to the equipment page with
 * that piece chosen. Only the id is kept: Refresh looks the piece up on opening and again at each
 * equipment update, so it appears once the state has it. EquipCraftedItem works with what the last
 * lookup found.
 */
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/values/Ref.h"
#include "enums/EquipmentSlots.h"
#include "enums/GuiPageIdentifier.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/Equipment.h"
#include "model/heroes/EquipmentState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/MenuSystem.h"
#include "views/interstitials/InterstitialButtons.h"

namespace {

/// The forge has made a piece of equipment.
class CraftingCompleteDialog : public GuiPageContent {
 public:
  Bindable<Ref<Equipment>> CraftedItem;  ///< none where the player has not got it yet

  /// Leads to where he can put it on.
  void EquipCraftedItem();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  void Refresh();

  std::string id_;
};

}  // namespace

MEMBERS(CraftingCompleteDialog, CraftedItem, EquipCraftedItem)

void CraftingCompleteDialog::OnEnable() {
  ListenWhileOpen(EquipmentState::_onUpdateEquipmentState, &CraftingCompleteDialog::Refresh);
}

void CraftingCompleteDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* crafted = parameters.As<CraftingCompleteDialogParameters>();
  // Of several ids only the first is shown. Without parameters of this type the id from before
  // stays.
  if (crafted) id_ = crafted->EquipmentIds.empty() ? "" : crafted->EquipmentIds.front();
  Refresh();
}

void CraftingCompleteDialog::Refresh() {
  CraftedItem = EquipmentState::Instance->HeroEquipment[id_];
}

void CraftingCompleteDialog::EquipCraftedItem() {
  // A reference of its own, because the slot and id are still read after the dialog has been
  // closed.
  const Ref<Equipment> piece = CraftedItem;
  // The default slot names no place on the hero, so there would be no page to lead to.
  if (!piece || piece->Slot == EquipmentSlots()) return;
  piece->MarkAsSeen();
  InterstitialInteraction::_onInterstitialInteraction();
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_crafting_complete);
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_crafting_equipment,
                          CraftingEquipmentPageParameters{piece->Slot, piece->Id}});
}
