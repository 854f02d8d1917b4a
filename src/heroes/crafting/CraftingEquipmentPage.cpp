/*
 * Lists the player's pieces for one slot and sets the chosen one against the one worn. OnShow
 * takes the slot and the wanted piece from the parameters; Refresh, which equipment updates also
 * trigger, replaces a choice that no longer exists. Both end in SetCurrentObject, which derives
 * the selected piece and the flags.
 */
#include "heroes/crafting/CraftingEquipmentPage.h"

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "enums/EquipmentSlots.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/EquipmentState.h"
#include "texts/StringTable.h"
#include "ui/pages/MenuSystem.h"
#include "views/heroes/EquipmentView.h"

MEMBERS(CraftingEquipmentPage, pieces, SlotName, CurrentlyEquipped, SelectedEquipment, HasSelected,
        Comparable, CraftMore)

void CraftingEquipmentPage::OnEnable() {
  ListenWhileOpen(EquipmentState::_onUpdateEquipmentState, &CraftingEquipmentPage::Refresh);
  ListenWhileOpen(EquipmentState::_onUpdateEquippedState, &CraftingEquipmentPage::Refresh);
}

void CraftingEquipmentPage::OnShow(const GuiPageParameters& parameters) {
  const auto* wanted = parameters.As<CraftingEquipmentPageParameters>();
  // Without parameters of its own the page keeps its slot and choice and only brings them up to
  // date.
  if (!wanted) return Refresh();
  slot_ = wanted->Slot;
  const auto definition = GameDefinitions::EquipmentSlots[slot_];
  SlotName = definition ? StringTable::GetString(definition->Labels[LabelTypes::Name]) : "";
  // Comes before Refresh, whose last resort is the first item of this list and has to belong to
  // the new slot.
  pieces->SetSlotRestriction(slot_);
  const Ref<Equipment> piece = EquipmentState::Instance->HeroEquipment[wanted->SpecificEquipmentId];
  CurrentObject =
      piece ? New<ResourceInventoryInfo>(piece->Type, piece->Level, piece->Id) : nullptr;
  Refresh();
  // Scrolls after Refresh, when the choice is settled, so a replacement for a missing piece is
  // scrolled to as well.
  pieces->ScrollTo([this](const Entry& one) { return EntryChoice::IsSame(one, CurrentObject); });
}

/// One that is gone makes room for what the hero wears, or for the first there is.
void CraftingEquipmentPage::Refresh() {
  const EquipmentState& state = *EquipmentState::Instance;
  pieces->ReloadSameItems();
  // Has to be set before SetCurrentObject, which compares the choice with it.
  CurrentlyEquipped = state.GetEquipped(slot_);
  const auto isThere = [&](const Entry& one) {
    return one && state.HeroEquipment[one->EquipmentObjectId];
  };
  if (!isThere(CurrentObject)) CurrentObject = state.EquippedEquipment[slot_];
  // Tested again, as the slot may be empty too. With nothing in the list the choice becomes null,
  // which SetCurrentObject accepts.
  if (!isThere(CurrentObject)) {
    CurrentObject = pieces->Items().empty() ? nullptr : pieces->Items().front();
  }
  SetCurrentObject(CurrentObject);
}

void CraftingEquipmentPage::SetCurrentObject(const Entry& entry) {
  CurrentObject = entry;
  const Ref<Equipment> chosen =
      entry ? EquipmentState::Instance->HeroEquipment[entry->EquipmentObjectId] : nullptr;
  // A choice made by Refresh passes through here too, so it also counts as seen.
  if (chosen) chosen->MarkAsSeen();
  SelectedEquipment = chosen;
  HasSelected = bool(chosen);
  Comparable = chosen && CurrentlyEquipped.Value() && chosen != CurrentlyEquipped.Value();
}

void CraftingEquipmentPage::CraftMore() {
  MenuSystem::MoveToPage(
      {GuiPageIdentifier::s_menu_crafting, CraftingPageParameters{.Slot = slot_}});
}
