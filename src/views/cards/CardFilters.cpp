/*
 * Shows the races and rarities that cards can be filtered by. An item without a value becomes the
 * entry for all, and others take their labels from the game definitions.
 */
#include "views/cards/CardFilters.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "enums/LabelTypes.h"
#include "enums/MonsterTypes.h"
#include "enums/Rarities.h"
#include "enums/Strings.h"
#include "texts/StringTable.h"

MEMBERS(RaceView)
MEMBERS(RarityView)
MEMBERS(RaceListView)
MEMBERS(RarityListView)

void RaceView::Refresh() {
  ItemView::Refresh();
  // The entry for all sets no images, so those of a race shown before must go first.
  BindingUtils::ClearValues(Images);
  const auto race = Item() ? GameDefinitions::MonsterTypes[*Item()] : nullptr;
  if (!Item()) Labels[LabelTypes::Name] = StringTable::GetString(Strings::MENU_ALL);
  if (!race) return;
  PopulateLabels(race->Labels);
  PopulateImages(race->Images);
}

void RarityView::Refresh() {
  ItemView::Refresh();
  const auto rarity = Item() ? GameDefinitions::Rarities[*Item()] : nullptr;
  if (!Item()) Labels[LabelTypes::Name] = StringTable::GetString(Strings::MENU_ALL);
  if (rarity) PopulateLabels(rarity->Labels);
}

void RaceListView::ShowAll() { Show(GameDefinitions::Races); }

void RarityListView::ShowAll() {
  std::vector<Rarities> all;
  // Only the keys are needed; they come in the order of the definitions.
  for (const auto& [rarity, definition] : GameDefinitions::Rarities) all.push_back(rarity);
  Show(all);
}
