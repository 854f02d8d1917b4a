/*
 * Checks how the city entrenchment dialog words a daily protection: which of two labels is active
 * and what it says. Both tests open the dialog before they push the changed player, so the open
 * page has to follow the update; the second also moves the clock on by a day.
 */
#include "engine/widgets/Text.h"
#include "enums/EntrenchmentTypes.h"
#include "model/PagesTest.h"
#include "protocol/Player.h"

namespace {

using EntrenchmentViewTest = PagesTest;

/// "From 23:59" reads like tonight.
TEST_F(EntrenchmentViewTest, ADailyProtectionThatBeginsTomorrowSaysSo) {
  constexpr std::int64_t kHour = 3'600'000;
  OpenPage(GuiPageIdentifier::s_menu_city_map);
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_city_entrenchment});
  ASSERT_TRUE(Shows(GuiPageIdentifier::s_dialog_city_entrenchment));
  const DateTime today = ServerTime::CurrentTime().ToLocalTime().Date();
  // Noon is counted from local midnight, because the labels tell local hours.
  const std::int64_t noon = TimeUtils::ToUnixTime(today.ToUniversalTime()) + 12 * kHour;
  for (const auto& [day, text] : {std::pair(-1, "From 12:00 to 13:00"),
                                  {0, "From 12:00 to 13:00"},
                                  {1, "Tomorrow from 12:00 to 13:00"}}) {
    // Day -1 began yesterday, yet as it renews daily it is told like today's, without the word
    // Tomorrow.
    const std::int64_t start = noon + day * 24 * kHour;
    PushMe([=](Server::Player& me) {
      me.entrenchments = {{.type = EntrenchmentTypes::Daily,
                           .startTime = start,
                           .endTime = start + kHour,
                           .renew = true}};
    });
    std::string told;
    // The texts of both labels are joined, so showing the two at once would fail the comparison as
    // well.
    for (const char* label : {"daily/times", "daily/tomorrow"}) {
      if (Named(label).ActiveInHierarchy()) told += *Named(label).Get<Text>()->text;
    }
    EXPECT_EQ(told, text);
  }
}

/// Also for a page that stays open over midnight.
TEST_F(EntrenchmentViewTest, TomorrowIsTodayOnceTheDayHasBegun) {
  OpenPage(GuiPageIdentifier::s_menu_city_map);
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_city_entrenchment});
  ASSERT_TRUE(Shows(GuiPageIdentifier::s_dialog_city_entrenchment));
  PushMe([](Server::Player& me) {
    me.entrenchments = {{.type = EntrenchmentTypes::Daily,
                         .startTime = ServerTime::CurrentTimeMS() + 24 * 3'600'000,
                         .endTime = ServerTime::CurrentTimeMS() + 25 * 3'600'000,
                         .renew = true}};
  });
  const SceneObject& tomorrow = Named("daily/tomorrow");
  EXPECT_TRUE(tomorrow.ActiveInHierarchy());
  // Once the clock has passed the start, that day is today and the label must go without another
  // push.
  Skip(24 * 3600);
  EXPECT_TRUE(Until([&] { return !tomorrow.ActiveInHierarchy(); }));
}

}  // namespace
