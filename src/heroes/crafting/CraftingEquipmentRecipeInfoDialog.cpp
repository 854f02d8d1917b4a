/*
 * Shows one inventory entry, or a bare piece where there is no entry, and steps through the list
 * it was opened with. OnShow and Step both end in Show, which sets the bindings and starts the
 * timer that marks a new entry as seen. Bookmarking an entry's piece takes a round trip: toShare_
 * holds the piece until the snapshot's answer brings the hash for the prompt.
 */
#include "heroes/crafting/CraftingEquipmentRecipeInfoDialog.h"

#include <algorithm>
#include <utility>

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/LabelTypes.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/CraftingRecipes.h"
#include "model/heroes/Equipment.h"
#include "model/map/BookmarkState.h"
#include "net/GameServer4X.h"
#include "protocol/Snapshots.h"
#include "texts/StringTable.h"
#include "views/resources/ResourceInventoryView.h"

MEMBERS(CraftingEquipmentRecipeInfoDialog, Item, ShownPiece, IsRecipe, RequiredMaterials,
        MaterialLevel, CanPage, CanBookmark, NextItem, PrevItem, BookmarkEquipment)

using Parameters = CraftingEquipmentRecipeInfoDialogParameters;

void CraftingEquipmentRecipeInfoDialog::OnEnable() {
  Listen(GameServer4X::_onSnapshotEquipmentResult,
         &CraftingEquipmentRecipeInfoDialog::SnapshotEquipmentCompleted);
}

void CraftingEquipmentRecipeInfoDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<Parameters>();
  if (!shown) return;
  // Kept for Step, which asks for the items again at each step and records there the entry it
  // moves to.
  parameters_ = parameters;
  CanPage = shown->AllItems().size() > 1;
  Show(shown->ItemInfo, shown->Bookmark);
}

void CraftingEquipmentRecipeInfoDialog::OnHide(const GuiPageParameters& parameters) {
  marking_.Stop();
  // An answer that comes after this finds no piece and opens no prompt.
  toShare_ = {};
  if (const auto* shown = parameters.As<Parameters>()) shown->OnClose();
}

/// What was shown may be gone by now: then the one after it has taken its place.
void CraftingEquipmentRecipeInfoDialog::Step(int by) {
  auto* shown = parameters_.As<Parameters>();
  const std::vector<Entry> all = shown ? shown->AllItems() : std::vector<Entry>();
  const int count = int(all.size());
  if (count == 0) return;
  const auto found =
      std::ranges::find_if(all, [&](const Entry& one) { return EntryChoice::IsSame(one, Item); });
  if (found != all.end()) index_ = int(found - all.begin());
  // Adding count keeps a step back from going negative: with 5 entries, index 0 and by -1 give 4 %
  // 5 = 4, while index 4 and by 1 give 10 % 5 = 0. The remainder also brings an index from a
  // longer list back into range.
  index_ = (index_ + by + count) % count;
  shown->ItemInfo = all[std::size_t(index_)];
  Show(shown->ItemInfo, {});
}

void CraftingEquipmentRecipeInfoDialog::Show(const Entry& entry, const Ref<Equipment>& piece) {
  // The timer of the former entry must end first: MarkAsSeen reads Item only after its wait and
  // would mark the new entry too early.
  marking_.Stop();
  Item = entry;
  // The given piece counts only where there is no entry, as for a bookmark.
  ShownPiece = entry ? ResourceInventoryView::GetEquipmentFromResourceInventoryInfo(*entry) : piece;
  IsRecipe = entry && entry->Class == ResourceClasses::CraftingRecipe;
  RequiredMaterials = entry ? CraftingRecipes::GetRequiredMaterials(entry->Type, entry->Level)
                            : std::vector<ResourceAmount>();
  // The first material speaks for all of them: level 3 gives "3+", and no materials give an empty
  // text.
  MaterialLevel = RequiredMaterials->empty() ? "" : ToText(RequiredMaterials->front().Level) + "+";
  const Ref<Equipment>& shown = ShownPiece;
  CanBookmark = shown && !shown->Id.empty();
  // Needs an entry, because MarkAsSeen uses Item without testing it.
  if (entry && (entry->IsNew || (shown && shown->IsNew))) marking_ = StartTask(MarkAsSeen());
}

Task CraftingEquipmentRecipeInfoDialog::MarkAsSeen() {
  co_await Seconds(1);
  Item.Value()->MarkAsSeen(0);
}

void CraftingEquipmentRecipeInfoDialog::BookmarkEquipment() {
  const Ref<Equipment> piece = ShownPiece;
  if (!CanBookmark) return;
  if (!Item.Value()) return PromptAddBookmark(*piece, piece->Id);  // it is a copy already
  toShare_ = piece;
  BookmarkState::Instance->SnapshotEquipment(piece->Id);
}

void CraftingEquipmentRecipeInfoDialog::SnapshotEquipmentCompleted(
    const Server::SnapshotEquipmentResult& result) {
  // Taking the piece out at once means that a further answer finds none and is ignored.
  if (const Ref<Equipment> piece = std::exchange(toShare_, {})) {
    PromptAddBookmark(*piece, result.equipmentSnapshotHash.value_or(""));
  }
}

void CraftingEquipmentRecipeInfoDialog::PromptAddBookmark(const Equipment& piece,
                                                          const std::string& snapshotId) {
  const auto kind = GameDefinitions::Resources[piece.Type];
  BookmarkState::Instance->PromptAddBookmark(
      New<BookmarkDataTypeEquipment>(snapshotId),
      kind ? StringTable::GetString(kind->Labels[LabelTypes::Name]) : "");
}
