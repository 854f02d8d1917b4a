/*
 * Checks that a badge adds up the unseen notifications of its types, caps the text at a limit, and
 * takes up another type when it is enabled again.
 */
#include "views/NotificationIcon.h"

#include "model/notifications/NotificationState.h"
#include "support/EngineTest.h"

namespace {

using enum NotificationBadges;

class NotificationIconTest : public EngineTest {};

TEST_F(NotificationIconTest, AddsUpWhatItIsFor) {
  SceneObject& badge = SceneObject::New("badge");
  // Inactive while it is set up, so the icon has its types and limit by the time it wakes.
  badge.SetActive(false);
  auto& icon = badge.Add<NotificationIcon>();
  icon.notificationTypes = {AllianceHelp, AllianceRequest};
  icon.cutOffNumber = 99;
  badge.SetActive(true);
  EXPECT_EQ(*icon.UnseenNotifications, "0");
  EXPECT_FALSE(icon.HasUnseenNotifications);
  // AllianceRequest adds 3 to every row: 96 + 3 is 99 and still fits, 97 + 3 is 100 and becomes
  // "99+".
  for (const auto& [help, text] : {std::pair(2, "5"), {0, "3"}, {96, "99"}, {97, "99+"}}) {
    NotificationState::SetUnseenNotifications(AllianceRequest, 3);
    NotificationState::SetUnseenNotifications(AllianceHelp, help);
    EXPECT_EQ(*icon.UnseenNotifications, text);
    EXPECT_TRUE(icon.HasUnseenNotifications);
  }
  NotificationState::SetUnseenNotifications(Report, 7);
  icon.SetEnabled(false);
  icon.notificationType = Report;
  icon.SetEnabled(true);
  // The single type wins over the list, which is still set and would give 100.
  EXPECT_EQ(icon.UnseenNotificationCount, 7);
}

}  // namespace
