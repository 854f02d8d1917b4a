/*
 * Marks the row whose entry is the page's current one, and hands the row's entry to the page when
 * the player chooses it.
 */
#include "heroes/crafting/EntryChoice.h"

#include "views/resources/ResourceInventoryView.h"

MEMBERS(EntryChoice, IsChosen, Choose)

void EntryChoice::OnEnable() {
  page_ = Object().GetInParents<EntryChoicePage>();
  view_ = Object().Get<ResourceInventoryView>();
  Listen(std::tie(page_->CurrentObject, view_->ItemBinding), &EntryChoice::Refresh);
}

void EntryChoice::Refresh() { IsChosen = IsSame(view_->Item(), page_->CurrentObject); }

void EntryChoice::Choose() {
  if (const EntryChoicePage::Entry& entry = view_->Item()) entry->MarkAsSeen(0);
  view_->Refresh();
  page_->SetCurrentObject(view_->Item());
}

bool EntryChoice::IsSame(const EntryChoicePage::Entry& a, const EntryChoicePage::Entry& b) {
  // Two nulls do not match, so an empty row stays unmarked while nothing is chosen.
  return a && b && a->Type == b->Type && a->Level == b->Level &&
         a->EquipmentObjectId == b->EquipmentObjectId;
}
