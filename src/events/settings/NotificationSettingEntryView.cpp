/*
 * Shows notification settings as rows with two toggles each, and headings for their groups. A row
 * copies its item into the toggles and takes labels and pictures from the category's definition. A
 * touch on either toggle goes to the NotificationSettings among the row's parents, which sends it
 * to the server.
 */
#include "events/settings/NotificationSettingEntryView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/NotificationDefinitions.h"
#include "engine/widgets/Toggle.h"
#include "enums/NotificationCategories.h"
#include "enums/NotificationCategoryGroups.h"
#include "events/settings/NotificationSettings.h"

MEMBERS(NotificationSettingEntryView, ToastToggle, PushToggle, Group, StartsGroup)
MEMBERS(NotificationGroupView)
MEMBERS(NotificationSettingListView)

void NotificationSettingEntryView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  const auto show = [this](Toggle& toggle, bool on) {
    // Only the player's touches count.
    toggle.onValueChanged -= {this, &NotificationSettingEntryView::ChangeSetting};
    toggle.on = on;
    toggle.onValueChanged += {this, &NotificationSettingEntryView::ChangeSetting};
  };
  show(*ToastToggle, Item()->receiveOnline);
  show(*PushToggle, Item()->receiveOffline);
  const auto category = GameDefinitions::ToastCategoryDefinitions[Item()->category];
  if (!category) return;
  Group = category->group;
  PopulateLabels(category->Labels);
  PopulateImages(category->Images);
}

// Both toggles end here and both values are sent, so changing one also sends the other as it
// stands.
void NotificationSettingEntryView::ChangeSetting() {
  Object().GetInParents<NotificationSettings>()->Change({.category = Item()->category,
                                                         .receiveOnline = ToastToggle->on,
                                                         .receiveOffline = PushToggle->on});
}

void NotificationGroupView::Refresh() {
  ItemView::Refresh();
  const auto group = GameDefinitions::ToastCategoryGroupDefinitions[Item()];
  if (!group) return;
  PopulateLabels(group->Labels);
  PopulateImages(group->Images);
}

void NotificationSettingListView::ProcessView(NotificationSettingEntryView& view, int index) {
  const auto groupAt = [this](int at) {
    // Does not check the definition, so every item needs a defined category, as those in
    // NotificationSettings::Settings have.
    return GameDefinitions::ToastCategoryDefinitions[Items()[std::size_t(at)]->category]->group;
  };
  // Counts on items sorted by group: A, A, B marks rows 0 and 2, but A, B, A would mark all three.
  // Index 0 is tested first because it has no row before it.
  view.StartsGroup = index == 0 || groupAt(index) != groupAt(index - 1);
}
