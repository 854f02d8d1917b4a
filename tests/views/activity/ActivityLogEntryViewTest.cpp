/*
 * Checks what a line of the activity log tells about a toast, and which entries its list lets
 * through. A single view gets its entry directly; the list first needs the definitions and the
 * player's time of joining, since it filters by both when its items are set.
 */
#include "views/activity/ActivityLogEntryView.h"

#include "enums/NotificationCategories.h"
#include "enums/NotificationCategoryGroups.h"
#include "enums/NotificationTypes.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "protocol/Definitions.h"
#include "protocol/Toasts.h"

namespace {

using testing::ElementsAre;

class ActivityLogEntryViewTest : public StateTest {};

TEST_F(ActivityLogEntryViewTest, TellsWhatThePlayerGained) {
  using enum Resources;
  auto& view = SceneObject::New("line").Add<ActivityLogEntryView>();
  view.SetItem(ActivityLogEntry::Of(
      {.toast = Server::Toast{.resources = {{Wood, 100}, {Stone, 0}, {Gold, -5}}},
       .timestamp = 7}));
  // Only gains are listed: the zero of stone and the loss of gold are left out.
  EXPECT_THAT(*view.Contents, ElementsAre(ResourceAmount(Wood, 100)));
  EXPECT_TRUE(view.HasResources);
  EXPECT_FALSE(view.HasBookmark);
  EXPECT_EQ(view.TimeStamp, 7);
}

TEST_F(ActivityLogEntryViewTest, NewsOfAnAllianceBeginWhenThePlayerJoins) {
  constexpr auto war = NotificationTypes(1), city = NotificationTypes(2);
  using enum NotificationCategories;
  // An entry's type leads to a category and that to a group: war ends in Alliance, city in City.
  server.Push(Server::UpdateGameDefinitions{
      .notificationTypes = {{.type = war, .category = AllianceWar},
                            {.type = city, .category = Building}},
      .notificationCategories = {
          {.category = AllianceWar, .group = NotificationCategoryGroups::Alliance},
          {.category = Building, .group = NotificationCategoryGroups::City}}});
  PushMe([](Server::Player& me) { me.lastAllianceJoinTime = 1000; });
  auto& list = SceneObject::New("log").Add<ActivityLogListView>();
  list.ViewPrefab = &SceneObject::New("line").Add<ActivityLogEntryView>();
  const auto entry = [](NotificationTypes type, std::int64_t time) {
    return ActivityLogEntry::Of({.toast = Server::Toast{.type = type}, .timestamp = time});
  };
  list.SetItems({entry(war, 999), entry(war, 1001), entry(city, 999)});
  // The player joined at 1000, so the war at 999 is dropped and the one at 1001 stays. The city's
  // entry is just as old as the dropped one, but its group doesn't depend on joining.
  EXPECT_EQ(list.Items().size(), 2u);
}

}  // namespace
