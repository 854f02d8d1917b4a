/*
 * Drives the client against the local world, from the boot scene through login into the city, and
 * checks what the player is shown, what is stored and what the servers are asked. Each test first
 * calls Start and EntersGame, then goes on to what it examines, such as a token that has ended or
 * a folder that takes nothing. Until waits for effects by running frames in small steps. StartAnew
 * is the next run on the same device, so what has to survive it must be saved first.
 */
#include "SessionTest.h"

#include "diagnostics/GameFacts.h"
#include "net/NetworkReachabilityDetector.h"
#include "net/ServerTime.h"
#include "ui/pages/OverlaySystem.h"

namespace {

using testing::ElementsAre;

TEST_F(SessionTest, EntersTheGameAndKeepsItsSecrets) {
  Start();
  ASSERT_TRUE(EntersGame());
  EXPECT_TRUE(Until([] { return bool(ServerTime::IsTimeSynced); }));
  EXPECT_EQ(*GameServer4X::ServerName, "Local world");
  EXPECT_EQ(GameFacts::AuthServer()->find("https://"), 0u);
  EXPECT_EQ(world.game.Take<Server::AuthRequest>()->deviceId, Account().DeviceIdentifier);

  Account().Password = "secret word";
  PropertyStore::Save();
  const std::string secrets[] = {Account().AccessToken, Account().RefreshToken, "secret word"};
  for (const std::string& secret : secrets) {
    // An empty string is found at position 0 of every text, so the searches below would fail
    // without a secret having leaked.
    ASSERT_FALSE(secret.empty());
    for (const std::string& line : logged) EXPECT_EQ(line.find(secret), line.npos) << line;
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
      const std::string text = Files::Read(entry.path()).value_or("");
      EXPECT_EQ(text.find(secret), text.npos) << entry.path();
    }
  }
}

TEST_F(SessionTest, TheNextStartFetchesNothingTwice) {
  Start();
  ASSERT_TRUE(EntersGame());
  using States = BundleDownload::DownloadStates;  // the last bundles are only kept
  // Without this wait the second run could still have bundles to fetch, and its requests would not
  // be down to one.
  EXPECT_TRUE(Until([] { return BundleDownload::downloadState == States::DownloadComplete; }));
  const std::string token = Account().AccessToken;
  // Empties the list, so that the check at the end sees the second run alone: it asks for the
  // environments, but for no token and no bundle.
  TakeRequests();
  StartAnew();
  ASSERT_TRUE(EntersGame());
  EXPECT_EQ(Account().AccessToken, token);
  EXPECT_TRUE(Until([] { return BundleDownload::Instance->HasDownloadedAllBundles(); }));
  EXPECT_THAT(TakeRequests(), ElementsAre("GET /environments.json: 200"));
}

// What one page opens around it must not lie over the next.
TEST_F(SessionTest, EachPageHasItsOwnOverlays) {
  using enum Page;
  Start();
  ASSERT_TRUE(EntersGame());
  const auto overlays = [this](Page page) {
    MenuSystem::MoveToPage({page});
    EXPECT_TRUE(Reaches(page));
    Frames(20, 0.05);
    return OverlaySystem::OpenPages();
  };
  using testing::UnorderedElementsAre;
  const auto ofTheCity =
      UnorderedElementsAre(s_overlay_resource_bar, s_overlay_city, s_overlay_main_menu_bar);
  EXPECT_THAT(
      overlays(s_menu_main_map),
      UnorderedElementsAre(s_overlay_resource_bar, s_overlay_map_sidebar, s_overlay_main_menu_bar));
  EXPECT_THAT(overlays(s_menu_card_inventory_page), testing::IsEmpty());
  EXPECT_THAT(overlays(s_menu_city_map), ofTheCity);
  // Three again, as on the first visit: an overlay left over from the city would make it more.
  EXPECT_THAT(overlays(s_menu_main_map), testing::SizeIs(3));
  EXPECT_THAT(overlays(s_menu_city_map), ofTheCity);
  EXPECT_THAT(overlays(s_menu_player_inventory), testing::IsEmpty());
}

TEST_F(SessionTest, RenewsATokenThatHasRunOut) {
  Start();
  ASSERT_TRUE(EntersGame());
  const std::string first = Account().AccessToken;
  world.authentication.EndAccessTokens();
  // With the clock an hour back, the old token seems to have longer left than before, so the
  // device's time gives no reason to renew it.
  DateTime::SetUtcNow(DateTime::UtcNow() + TimeSpan::FromHours(-1));  // the clock was set back
  world.game.Close(4002);
  EXPECT_TRUE(Until([&] { return Account().AccessToken != first && IsLoggedIn(); }));

  // Without the network for a while, nobody is signed out.
  Account().TokenExpires = 1;
  // Start loads the store again, so the changed expiry has to be in it before the restart.
  PropertyStore::Save();
  world.authentication.Refuse("/auth/token", "malformed");
  StartAnew();
  // A running countdown shows that the client means to try again, and the refresh token it needs
  // for that must still be there.
  EXPECT_TRUE(Until([&] { return *Account().ConnectionRetryCountdown == 4; }));
  EXPECT_FALSE(Account().RefreshToken.empty());
  world.authentication.Refuse("/auth/token", "");
  EXPECT_TRUE(EntersGame());
}

// A guest would begin anew next time.
TEST_F(SessionTest, TellsThatNothingCanBeSaved) {
  Start();
  ASSERT_TRUE(EntersGame());
  Folders::persistentData = "/proc/none";  // a folder that takes nothing
  // Both saves fail, but the player is to be told once: after the dialog is closed, no second one
  // may follow.
  for (int saves = 0; saves < 2; ++saves) PropertyStore::Save();
  EXPECT_TRUE(Until([this] {
    const Handle<Text> info = TextOf("info");
    return info && info->text->find("no room") != std::string::npos;
  }));
  DialogSystem::CloseCurrentPage();
  Frames(10, 0.05);
  EXPECT_TRUE(DialogSystem::Empty()) << "told once";
  Folders::persistentData = folder;
}

TEST_F(SessionTest, TellsWhatIsWrongWithTheConnectionAndWhenItTriesAgain) {
  Start();
  ASSERT_TRUE(EntersGame());
  auto isWarned = [this] {
    return Search("connection_status", SceneObject::Inactive::Skipped)->Find("panel")->ActiveSelf();
  };
  EXPECT_FALSE(isWarned());
  EXPECT_TRUE(Until([&] {
    NetworkReachabilityDetector::NetworkUnreachableTime = 5;  // until the device looks again
    return isWarned();
  }));
  world.game.Close(4005);
  EXPECT_TRUE(Until([this] {
    const Handle<Text> next = TextOf("next_attempt");
    // Until lets at most 0.05 s pass between two looks, so a text that counts down in seconds is
    // not skipped.
    return next && *next->text == "Next attempt in 3 s";
  }));
  EXPECT_FALSE(isWarned()) << "the page tells already";
}

TEST_F(SessionTest, TellsWhyNobodyIsSignedIn) {
  Start();
  ASSERT_TRUE(EntersGame());
  struct Case {
    const char* page;
    const char* code;
    Page shown;
    std::string told;  // a word of the error, or what the dialog says
  };
  const Case cases[] = {
      {"/guest/login", "account_banned", Page::s_menu_login_page, "banned"},
      {"/guest/login", "multiple_associated", Page::s_menu_login_page, "log in to the one"},
      {"/guest/login", "invalid_client", Page::s_menu_loading_page, "Crawler"},
      {"/guest/login", "server_error", Page::s_menu_loading_page, "Bat"},
      {"/guest/login", "malformed", Page::s_menu_loading_page, "Worm"},
      {"/serverlist", "invalid_grant", Page::s_menu_loading_page, "Dodo"},
      {"/serverlist", "invalid_request", Page::s_menu_loading_page, "Mammoth"}};
  for (const Case& c : cases) {
    world.authentication.Refuse(c.page, c.code);
    Account().BeginForceGuestLogin();
    auto isTold = [&] {
      if (MenuSystem::CurrentlyOpenPage() != c.shown) return false;
      const Handle<Text> info = TextOf(c.shown == Page::s_menu_login_page ? "info" : "problem");
      return info && info->text->find(c.told) != std::string::npos;
    };
    EXPECT_TRUE(Until(isTold)) << c.code;
    // An empty code ends the refusal. The dialogs go too, since the first two cases both look for
    // "info" and must not meet each other's text.
    world.authentication.Refuse(c.page, "");
    DialogSystem::CloseAllPages(true);
  }
}

// The game's and the chat's.
TEST_F(SessionTest, EachConnectionTellsOfAPause) {
  Start();
  ASSERT_TRUE(EntersGame());
  // The chat has to be connected before the pause, as the counts below expect two events of each
  // kind: one for the game's connection and one for the chat's.
  ASSERT_TRUE(EntersChat());
  Scenes::SetPaused(true);
  Scenes::SetPaused(false);
  Frames(3);
  const std::string told = Files::Read(folder / "outside_services.txt").value_or("");
  const auto count = [&](const std::string& words) {
    int times = 0;
    for (std::size_t at = 0; (at = told.find(words, at)) != told.npos; ++at) ++times;
    return times;
  };
  EXPECT_EQ(count("SendEvent(application_paused"), 2);
  EXPECT_EQ(count("SendEvent(application_resumed"), 2);
  EXPECT_EQ(count("chatServer: <null>"), 1) << "none was used before";
}

}  // namespace
