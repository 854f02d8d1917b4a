#pragma once

#include "engine/widgets/Toggle.h"
#include "ui/lists/DynamicListView.h"

enum class NotificationCategories : std::int32_t;

/// Switches one kind of news in the log on and off.
class ActivityLogFilterEntryView : public ItemView<NotificationCategories> {
 public:
  Handle<Toggle> FilterToggle;
  Event<> _onFilterChange;

  void Refresh() override;
  bool IsEnabled() const { return FilterToggle->on; }
  /// For the toggle.
  void ChangeFilter() { _onFilterChange(); }
};

/// All kinds of news, each switched on at first.
class ActivityLogFilterListView : public DynamicListView<ActivityLogFilterEntryView> {
 public:
  Event<> FilterChanged;

  static std::vector<NotificationCategories> All();
  std::vector<NotificationCategories> Chosen() const;

 protected:
  void OnEnable() override;
  void ViewAdded(ActivityLogFilterEntryView& view) override;
};
