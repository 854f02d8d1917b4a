#pragma once

#include "protocol/Toasts.h"
#include "ui/lists/DynamicListView.h"

class Toggle;
enum class NotificationCategoryGroups : std::int32_t;

/// Switches the news of one category on and off, below a NotificationSettings.
class NotificationSettingEntryView : public ItemView<Ref<const Server::NotificationSetting>> {
 public:
  Handle<Toggle> ToastToggle;  ///< while the player plays
  Handle<Toggle> PushToggle;   ///< on his device, while he doesn't

  Bindable<NotificationCategoryGroups> Group;
  Bindable<bool> StartsGroup;  ///< the first one of its group

  void Refresh() override;

 private:
  void ChangeSetting();
};

/// The heading of a group of them.
class NotificationGroupView : public ItemView<NotificationCategoryGroups> {
 public:
  void Refresh() override;
};

class NotificationSettingListView : public DynamicListView<NotificationSettingEntryView> {
 protected:
  void ProcessView(NotificationSettingEntryView& view, int index) override;
};
