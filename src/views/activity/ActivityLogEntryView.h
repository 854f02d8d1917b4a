#pragma once

#include "ui/lists/DynamicListView.h"
#include "views/activity/ActivityLogEntry.h"

/// A line of the player's history.
class ActivityLogEntryView : public ItemView<Ref<ActivityLogEntry>> {
 public:
  Bindable<std::string> Title, Message;
  Bindable<std::int64_t> TimeStamp;  ///< in milliseconds since 1970
  Bindable<std::vector<ResourceAmount>> Contents;
  Bindable<bool> HasResources, HasBookmark;
  Bindable<::BookmarkData> BookmarkData;  ///< for a BookmarkEntryView

  void Refresh() override;
};

/// What happened in the player's alliance before he joined it is no part of his history.
class ActivityLogListView : public DynamicListView<ActivityLogEntryView> {
 protected:
  bool IncludeItem(const Ref<ActivityLogEntry>& entry) override;
};
