/*
 * Fills a scrolling wheel with sort types and reads the choice back from the page at which the
 * wheel stands. Show lists the defined types by their sortOrder, with None in front if wanted, and
 * turns the wheel to the given one; CurrentSortType maps the page back to an item. SetTaken keeps
 * the types that are used elsewhere, by which the views are marked and SelectionValid is answered.
 */
#include "views/skills/MonsterSortTypeView.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/assets/Sprite.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "texts/StringTable.h"
#include "ui/scrolling/ScrollRectSnap.h"

MEMBERS(MonsterSortTypeView, IsTaken)
MEMBERS(MonsterSortTypeListView, snap, IncludeNone, SortDecending, ToggleSortOrder)

namespace {

/// As the server orders them.
std::vector<MonsterSortTypes> AllTypes() {
  std::vector<MonsterSortTypes> types;
  for (const auto& [type, definition] : GameDefinitions::MonsterSortTypes) {
    if (type != MonsterSortTypes::None) types.push_back(type);
  }
  std::stable_sort(types.begin(), types.end(), [](MonsterSortTypes a, MonsterSortTypes b) {
    return GameDefinitions::MonsterSortTypes[a]->sortOrder <
           GameDefinitions::MonsterSortTypes[b]->sortOrder;
  });
  return types;
}

}  // namespace

void MonsterSortTypeView::Refresh() {
  ItemView::Refresh();
  // Set first, so that it stays where the type has no definition.
  Labels[LabelTypes::Name] = StringTable::GetString(Strings::GENERIC_NONE);
  const auto definition = GameDefinitions::MonsterSortTypes[Item()];
  if (definition) PopulateLabels(definition->Labels);
}

void MonsterSortTypeListView::Show(MonsterSortTypes chosen, bool descending) {
  std::vector<MonsterSortTypes> types = AllTypes();
  if (IncludeNone) types.insert(types.begin(), MonsterSortTypes::None);
  const auto found = std::find(types.begin(), types.end(), chosen);
  SetItems(types);
  // The page number is the index in types, so None in front moves the others by one: of None, A
  // and B, B is page 2. A type that isn't listed falls back to page 0.
  snap->SetStartingPage(found == types.end() ? 0 : int(found - types.begin()));
  snap->ResetPages();
  SortDecending = descending;
}

MonsterSortTypes MonsterSortTypeListView::CurrentSortType() const {
  // A page below zero would wrap to a huge number here, so the one comparison rejects it as well
  // as an empty list.
  const auto page = std::size_t(snap->CurrentPage.Value());
  return page < Items().size() ? Items()[page] : MonsterSortTypes::None;
}

void MonsterSortTypeListView::SetTaken(const std::vector<MonsterSortTypes>& types) {
  taken_ = types;
  for (MonsterSortTypeView& view : Views()) view.IsTaken = IsTaken(view.Item());
}

bool MonsterSortTypeListView::IsTaken(MonsterSortTypes type) const {
  return type != MonsterSortTypes::None &&
         std::find(taken_.begin(), taken_.end(), type) != taken_.end();
}
