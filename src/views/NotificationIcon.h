#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

enum class NotificationBadges;

/// The number on a button or tab: how much new waits behind it.
class NotificationIcon : public Component {
 public:
  // The scene sets one of these; several badges are added up.
  NotificationBadges notificationType{};
  std::vector<NotificationBadges> notificationTypes;
  int cutOffNumber = 0;  ///< with 99, what is more reads "99+"; 0 writes every number

  Bindable<int> UnseenNotificationCount;
  Bindable<std::string> UnseenNotifications;
  Bindable<bool> HasUnseenNotifications;

 protected:
  void OnEnable() override;

 private:
  std::vector<NotificationBadges> Types() const;
  void Refresh();
};
