/*
 * Adds up the unseen counts of the chosen badges and publishes the sum as a number, a text and a
 * flag. Any change recomputes the whole sum, so no running total has to be kept right.
 */
#include "views/NotificationIcon.h"

#include "engine/objects/Members.h"
#include "model/notifications/NotificationState.h"

MEMBERS(NotificationIcon, notificationType, notificationTypes, cutOffNumber,
        UnseenNotificationCount, UnseenNotifications, HasUnseenNotifications)

std::vector<NotificationBadges> NotificationIcon::Types() const {
  // A single type takes precedence; the list counts only when that is None.
  if (notificationType == NotificationBadges::None) return notificationTypes;
  return {notificationType};
}

void NotificationIcon::OnEnable() {
  for (NotificationBadges type : Types()) {
    Listen(NotificationState::UnseenNotifications[type].Changed, &NotificationIcon::Refresh);
  }
  Refresh();
}

void NotificationIcon::Refresh() {
  int count = 0;
  for (NotificationBadges type : Types()) count += NotificationState::UnseenNotifications[type];
  // The limit itself is still written out: with 99, a count of 99 reads "99" and 100 reads "99+".
  const bool isCut = cutOffNumber > 0 && count > cutOffNumber;
  UnseenNotificationCount = count;
  UnseenNotifications = isCut ? std::to_string(cutOffNumber) + "+" : std::to_string(count);
  HasUnseenNotifications = count > 0;
}
