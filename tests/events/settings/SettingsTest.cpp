/*
 * Plays the settings page by taps: the notification switches with their traffic to the server, and
 * the way to the forum. OpenSettings enters the game and opens the wanted tab. The notification
 * tests compare the rows with the messages that the server gets or withholds; the forum test
 * changes the account's tokens and reads in a recorded file what outside services were told.
 */
#include "core/TimeUtils.h"
#include "diagnostics/native/WebView.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Application.h"
#include "engine/widgets/Toggle.h"
#include "enums/NotificationCategories.h"
#include "enums/NotificationCategoryGroups.h"
#include "events/settings/NotificationSettingEntryView.h"
#include "session/ServerURL.h"
#include "session/SessionTest.h"
#include "ui/widgets/ServerContent.h"

namespace {

class SettingsTest : public SessionTest {
 protected:
  void OpenSettings(const std::string& tab) {
    Start();
    ASSERT_TRUE(EntersGame());
    MenuSystem::MoveToPage({Page::s_menu_settings});
    TapOnceThere(tab);
  }
  static NotificationSettingListView& Notices() {
    return *Scenes::FindFirst<NotificationSettingListView>();
  }
  /// Each category, with a star before the first of a group.
  static std::string Listed() {
    std::string all;
    for (NotificationSettingEntryView& row : Notices().Views()) {
      all += (row.StartsGroup ? "*" : " ") + EnumName(row.Item()->category);
    }
    return all;
  }
  // A file that doesn't exist yet reads as empty text, so the tests can poll before anything has
  // been told.
  std::string Told() { return Files::Read(folder / "outside_services.txt").value_or(""); }
  TestServer server{world.game};
};

TEST_F(SettingsTest, NoticesAreListedByGroupsAndSwitchedOneByOne) {
  OpenSettings("notices_tab");
  ASSERT_TRUE(Until([&] { return bool(UsableWidget("settings/online")); }));
  EXPECT_EQ(Listed(),
            "*AllianceHelp AllianceManagement AllianceMonument AllianceTrade*Building Crafting Research"
            "*IncomingAttackBase PVE*EventStart*GiftReceived")
      << "MessageGeneral can't be switched";
  // The message replaces the whole list instead of adding to it: of the rows above only PVE
  // remains, and a category without a definition gets no row.
  server.Push(
      Server::NotificationSettingResult{.setting = {{.category = NotificationCategories(5)},
                                                    {.category = NotificationCategories::PVE,
                                                     .receiveOnline = true,
                                                     .receiveOffline = true}}});
  EXPECT_EQ(Listed(), "*PVE") << "nothing defines the other one";

  TapOnceThere("settings/offline");
  const auto changed = server.Next<Server::SetNotificationSetting>();
  EXPECT_EQ(changed.category, NotificationCategories::PVE);
  EXPECT_TRUE(changed.receiveOnline);
  EXPECT_FALSE(changed.receiveOffline);
  // A few frames in which a toggle set by the program, not by a finger, could wrongly send the
  // change again.
  Frames(5);
  EXPECT_FALSE(world.game.Take<Server::SetNotificationSetting>()) << "one touch, one message";
}

TEST_F(SettingsTest, ARefusedChangeIsTakenBackAndALostOneRepeated) {
  OpenSettings("notices_tab");
  // Looks up the first row anew at each call, since its toggle is changed by touches and by the
  // server's answers alike.
  const auto isOn = [] { return bool(*(*Notices().Views().begin()).PushToggle->on); };
  world.game.Refuse<Server::SetNotificationSetting>();
  TapOnceThere("settings/offline");
  server.Next<Server::SetNotificationSetting>();
  // Waits for both, the switch being usable again and its old value being back, as the refusal
  // arrives later than the tap.
  EXPECT_TRUE(Until([&] { return UsableWidget("settings/offline") && isOn(); }));

  world.game.Hold<Server::SetNotificationSetting>();
  TapOnceThere("settings/offline");
  EXPECT_FALSE(isOn());
  MenuSystem::MoveToPreviousPage();
  Frames(5);
  // The connection is cut before the held answer is released. The other way round the answer could
  // still get through and nothing would have to be repeated.
  world.game.Cut();
  world.game.Release();
  bool isRepeated = false;
  EXPECT_TRUE(Until([&] {
    // Take removes the message it finds, so the flag keeps the result should the condition be
    // asked once more.
    return isRepeated = isRepeated || world.game.Take<Server::SetNotificationSetting>();
  }));
}

TEST_F(SettingsTest, TheForumGetsATokenThatIsStillGoodForAWhile) {
  OpenSettings("other_tab");
  const std::string first = Account().AccessToken;
  // Leaves the token ten seconds. It is still valid, but too short-lived to hand on, so a new one
  // has to be fetched before the forum is opened.
  Account().TokenExpires = int(TimeUtils::ToUnixTime(DateTime::UtcNow()) / 1000) + 10;
  TapOnceThere("settings/forum");
  EXPECT_TRUE(GlobalSpinner::BlocksTouches()) << "one tap is enough";
  ASSERT_TRUE(Until([&] { return Told().find("/forum/api/v1/session") != std::string::npos; }));
  EXPECT_FALSE(GlobalSpinner::HasBlockingSpinner());
  EXPECT_NE(Account().AccessToken, first);
  EXPECT_EQ(Told().find(Account().AccessToken), std::string::npos) << "nobody reads it there";

  // An expiry of 0 forces a renewal, and the worthless refresh token makes it fail; the player is
  // told in a dialog.
  Account().TokenExpires = 0;
  Account().RefreshToken = "stale";
  TapOnceThere("settings/forum");
  EXPECT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_general_info; }));
  DialogSystem::CloseCurrentPage();

  // A desktop shows no pages over the game.
  VNPlugin::WebView::isThere = false;
  std::string opened;
  Application::addressOpener = {kNoOwner, [&](const std::string& address) { opened = address; }};
  TapOnceThere("settings/forum");
  EXPECT_EQ(opened, ServerURL::ForumServerUrl);
}

}  // namespace
