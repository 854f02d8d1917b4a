/*
 * Offers a toggle for each category of news and reports which are on. A toggle calls ChangeFilter,
 * the list passes that on as FilterChanged, and a listener then reads the whole selection from
 * Chosen.
 */
#include "views/activity/ActivityLogFilterEntryView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/NotificationDefinitions.h"
#include "enums/NotificationCategories.h"

MEMBERS(ActivityLogFilterEntryView, FilterToggle, ChangeFilter)
MEMBERS(ActivityLogFilterListView)

void ActivityLogFilterEntryView::Refresh() {
  ItemView::Refresh();
  const auto category = GameDefinitions::ToastCategoryDefinitions[Item()];
  if (category) PopulateLabels(category->Labels);
}

std::vector<NotificationCategories> ActivityLogFilterListView::All() {
  std::vector<NotificationCategories> all;
  for (const auto& [category, definition] : GameDefinitions::ToastCategoryDefinitions) {
    all.push_back(category);
  }
  return all;
}

void ActivityLogFilterListView::OnEnable() {
  // The items are in place before the base class is enabled.
  SetItems(All());
  DynamicListView::OnEnable();
}

void ActivityLogFilterListView::ViewAdded(ActivityLogFilterEntryView& view) {
  // The event does not say which view changed, so listeners have to ask Chosen again.
  view._onFilterChange += {this, [this] { FilterChanged(); }};
}

std::vector<NotificationCategories> ActivityLogFilterListView::Chosen() const {
  std::vector<NotificationCategories> chosen;
  for (const ActivityLogFilterEntryView& view : Views()) {
    // IsEnabled reads FilterToggle unchecked, so the scene must set it on each view. With every
    // toggle off, the result is empty.
    if (view.IsEnabled()) chosen.push_back(view.Item());
  }
  return chosen;
}
