/*
 * Fills a plan's row with whether the player has its materials and what he is short of, and
 * narrows the list of plans to one equipment place. Refresh works the row out anew from the stock,
 * while the list keeps the place in slot_ and tests each entry offered to it against that.
 */
#include "heroes/crafting/CraftingRecipeView.h"

#include <utility>

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/LabelTypes.h"
#include "model/heroes/CraftingRecipes.h"
#include "texts/StringTable.h"

MEMBERS(CraftingRecipeView, HasRequiredMaterials, MissingMaterials, MaterialLevel)
MEMBERS(CraftingRecipeListView)

void CraftingRecipeView::Refresh() {
  ResourceInventoryView::Refresh();
  std::vector<ResourceAmount> missing;
  HasRequiredMaterials =
      Item() && CraftingRecipes::PlayerHasRequiredMaterials(Item()->Type, Item()->Level, &missing);
  std::vector<Resources> named;
  std::string names;
  for (const ResourceAmount& one : missing) {
    const Ref<ResourceDefinition> material = GameDefinitions::Resources[one.Type];
    // Two missing entries of one type give a single name, and a type without a definition gives
    // none.
    if (!material || std::ranges::count(named, one.Type) > 0) continue;
    named.push_back(one.Type);
    names +=
        (names.empty() ? "" : ", ") + StringTable::GetString(material->Labels[LabelTypes::Name]);
  }
  MissingMaterials = names;
  // Taken from the first missing entry alone: its level 3 gives "3+".
  MaterialLevel = missing.empty() ? "" : ToText(missing.front().Level) + "+";
}

void CraftingRecipeListView::SetTargetSlot(EquipmentSlots slot) {
  if (slot != std::exchange(slot_, slot)) ReloadSameItems();
}

bool CraftingRecipeListView::SharedShouldInclude(const ResourceInventoryInfo& stock) {
  if (!LevelledResourceInventoryListView::SharedShouldInclude(stock)) return false;
  const auto product = CraftingRecipes::GetOutputItemEquipment(stock.Type);
  return slot_ == EquipmentSlots() || !product || product->slot == slot_;
}
