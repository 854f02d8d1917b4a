/*
 * Fills a line of the log from its toast and decides which entries the list admits. Both use
 * CategoryOf, which leads from the toast's type to its category: the line takes the images from
 * it, the list the group.
 */
#include "views/activity/ActivityLogEntryView.h"

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/NotificationDefinitions.h"
#include "engine/assets/Sprite.h"
#include "enums/NotificationCategories.h"
#include "enums/NotificationCategoryGroups.h"
#include "enums/NotificationTypes.h"
#include "model/player/PlayerState.h"

MEMBERS(ActivityLogEntryView, Title, Message, TimeStamp, Contents, HasResources, HasBookmark,
        BookmarkData)
MEMBERS(ActivityLogListView)

namespace {

// Either lookup can fail, so callers must expect null.
Ref<ToastCategoryDefinition> CategoryOf(const ActivityLogEntry& entry) {
  const auto kind = GameDefinitions::ToastDefinitions[entry.toast.Type];
  return kind ? GameDefinitions::ToastCategoryDefinitions[kind->category] : nullptr;
}

}  // namespace

void ActivityLogEntryView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  const ToastMessage& toast = Item()->toast;
  Title = toast.Title.ToString();
  Message = toast.Message.ToString();
  TimeStamp = Item()->timestamp;
  Contents = toast.Resources;
  HasResources = !toast.Resources.empty();
  HasBookmark = toast.LinkedBookmark.has_value();
  // Without a link the value is an empty one, which HasBookmark tells apart. The leading :: is
  // needed because the member of the same name hides the type.
  BookmarkData = toast.LinkedBookmark.value_or(::BookmarkData());
  const Ref<ToastCategoryDefinition> category = CategoryOf(*Item());
  PopulateImages(category ? category->Images : ImageMap());
}

bool ActivityLogListView::IncludeItem(const Ref<ActivityLogEntry>& entry) {
  const Ref<Player>& me = PlayerState::me;
  const Ref<ToastCategoryDefinition> category = CategoryOf(*entry);
  // Where there is no player, alliance or known category, the join time cannot decide, so the
  // entry stays.
  if (!me || me->AllianceId.empty() || !category) return true;
  // Only entries of the alliance group are measured against the join time, and one from that very
  // moment is left out.
  return category->group != NotificationCategoryGroups::Alliance ||
         TimeUtils::FromUnixTime(entry->timestamp) > me->LastAllianceJoinTime;
}
