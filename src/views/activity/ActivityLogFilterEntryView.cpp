#include "views/activity/ActivityLogFilterEntryView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/NotificationDefinitions.h"
#include "enums/NotificationCategories.h"

MEMBERS(ActivityLogFilterEntryView, FilterToggle, ChangeFilter)
LIST(ActivityLogFilterListView, ActivityLogFilterEntryView)

void ActivityLogFilterEntryView::Refresh() {
  ItemView::Refresh();
  const auto category = GameDefinitions::ToastCategoryDefinitions[Item()];
  if (category) PopulateLabels(category->Labels);
}
