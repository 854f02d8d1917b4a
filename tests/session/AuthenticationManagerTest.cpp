/*
 * Checks how a player gets into the game, stays there and gets out again: guest, email and
 * Facebook logins, tokens that run out, the choice of a world, and the close codes of the game
 * server. The tests mostly skip the pages and call the account and the game sequence directly,
 * then wait for the page or the login that must follow. The authentication service, the world list
 * and the game server are all played by world, where refusals, held answers and closed lines are
 * arranged before the step that meets them. Credentials and the last world are kept in the
 * property store, so a test that starts anew saves its changes first.
 */
#include "session/AuthenticationManager.h"

#include "SessionTest.h"
#include "session/PasswordResetServer.h"
#include "session/SocialState.h"
#include "session/pages/LandingPage.h"
#include "session/pages/SignOut.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageLoader.h"

namespace {

using Server::AccountType;

// Fixture for logins that begin without the account pages. Its helpers bring a running guest back
// to the login page and read the message shown there.
class AuthenticationManagerTest : public SessionTest {
 protected:
  static constexpr const char* kFacebookUser = "1000001";  // who is signed in on this device

  /// Whose session it is, for the servers.
  int Player() { return world.authentication.Accepts(Account().AccessToken); }

  // Plays as a guest first, so the device has an account already. The prompt and the cleared
  // tokens must be set before the disconnect, because that is when it is decided whether to log in
  // silently or to ask.
  void ReachLoginPage() {
    Start();
    ASSERT_TRUE(EntersGame());
    Account().ShouldPrompt = true;
    Account().ClearTokens({.resetCredentials = true});
    GameSequence::Instance->ManualDisconnect();
    ASSERT_TRUE(Reaches(Page::s_menu_login_page));
  }
  // The message counts only with the login page behind it, so a text shown elsewhere does not
  // pass. All dialogs are closed afterwards, whatever was found, to leave the page free for the
  // next attempt.
  bool IsTold(const std::string& words) {
    const bool isTold = Until([&] {
      const Handle<Text> info = TextOf("info");
      return MenuSystem::CurrentlyOpenPage() == Page::s_menu_login_page && info &&
             info->text->find(words) != std::string::npos;
    });
    DialogSystem::CloseAllPages(true);
    Frames(2);
    return isTold;
  }
};

TEST_F(AuthenticationManagerTest, LogsInWithAnEmailAddress) {
  // The plus, ampersand, percent sign and spaces have a meaning of their own in encoded forms. The
  // login succeeds only if they arrive unchanged.
  const int owner = world.authentication.Add({.email = "a+b@c.org", .password = "pass & word%"});
  world.authentication.Add({.email = "new@c.org", .password = "word", .isVerified = false});
  ReachLoginPage();
  auto logIn = [&](const char* email, const char* password) {
    Account().Username = email;
    Account().Password = password;
    Account().BeginEmailAccountLogin();
  };
  logIn("a+b@c.org", "word");
  EXPECT_TRUE(IsTold("password is wrong"));
  // The address stays for the next attempt, and the password that was wrong does not.
  EXPECT_EQ(*Account().Username, "a+b@c.org");
  EXPECT_EQ(Account().Password, "");
  logIn("new@c.org", "word");
  EXPECT_TRUE(IsTold("not verified"));
  logIn("a+b@c.org", "pass & word%");
  ASSERT_TRUE(EntersGame());
  EXPECT_EQ(Player(), owner);
  EXPECT_EQ(*Account().AccountType, AccountType::LinkEmail);

  // A mistake on an account page costs nobody the session.
  std::string told;
  Account().Password = "word";
  // The same wrong password, but sent from within a running session. The failure goes to the
  // callback only; the tokens and the line are left alone.
  Account().SendEmailAccountLogin(
      {}, {kNoOwner, [&](const auto&, const auto& message) { told = message.ToString(); }});
  EXPECT_TRUE(Until([&] { return !told.empty(); }));
  EXPECT_EQ(Player(), owner);
  EXPECT_TRUE(IsLoggedIn());
}

// The device would otherwise open a new game for whoever has an account that is linked.
TEST_F(AuthenticationManagerTest, OnlyGuestsGetTheirGameBackWithoutASignIn) {
  auto loseTokens = [&] {
    world.authentication.EndAccessTokens(/*refreshTokensToo=*/true);
    DateTime::SetUtcNow(DateTime::UtcNow() + TimeSpan::FromMinutes(1));
    world.game.Close(4002);
  };
  // Without the key file the stored tokens can no longer be read, although they are still in the
  // store when the program starts anew.
  auto loseKey = [&] {  // of the stored tokens, with a new phone
    PropertyStore::Save();
    ASSERT_TRUE(std::filesystem::remove(folder / "credentials.key"));
    StartAnew();
  };
  Start();
  ASSERT_TRUE(EntersGame());
  const int guest = Player();
  loseTokens();
  // The guest has neither a valid token nor a refresh token, and yet gets the same number: his
  // device is enough to find his account.
  EXPECT_TRUE(Until([&] { return Player() == guest; }));
  ASSERT_TRUE(EntersGame());

  setenv("VESHMOOR_standIn_SocialLogin", "Cancelled", 1);  // Facebook is out of order
  // Three ways to lose a login, each tried with an address and with Facebook, which makes six
  // rounds.
  const std::function<void()> ends[] = {loseTokens, loseKey, [&] { world.game.Close(4008); }};
  for (const Authentication::Account& account :
       {Authentication::Account{.email = "a@c.org"}, {.facebookId = kFacebookUser}}) {
    for (const auto& end : ends) {
      SCOPED_TRACE(account.email + " " + std::to_string(&end - ends));
      const int player = Player();
      Authentication::Account linked = account;
      linked.device = Account().DeviceIdentifier;
      world.authentication.Change(player, linked);
      // The line is broken once so that the client hears that the account is linked. Only then
      // does the loss under test begin.
      const int openings = GameServer4X::Connection()->GetClient().Openings();
      world.game.Cut();
      ASSERT_TRUE(Until([&] {
        return GameServer4X::Connection()->GetClient().Openings() > openings && EntersGame();
      }));
      end();
      EXPECT_TRUE(Reaches(Page::s_menu_login_page));
      // Accounts are numbered one after the other, so the next number must not exist: nobody has
      // been given a new game without asking for it.
      EXPECT_FALSE(world.authentication.Find(player + 1)) << "a new account";
      // Going on as a guest has to be possible when he asks for it himself. It also gives the next
      // round a running session to begin with.
      Account().BeginForceGuestLogin();
      ASSERT_TRUE(EntersGame());
      EXPECT_FALSE(Account().ShouldPrompt);
    }
  }
  unsetenv("VESHMOOR_standIn_SocialLogin");
}

TEST_F(AuthenticationManagerTest, WhoseNewTokensAreRefusedSignsInAnew) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Now every login is closed with the same code, even one with tokens just renewed. The client
  // has to give up and ask, and not renew them forever.
  world.closesLogins = 4002;
  world.game.Close(4002);
  ASSERT_TRUE(Reaches(Page::s_menu_login_page));
  world.closesLogins = 0;
  Account().BeginForceGuestLogin();
  EXPECT_TRUE(EntersGame());
}

// The next player would otherwise be him.
TEST_F(AuthenticationManagerTest, NobodyKeepsTheTokensOfWhoHasSignedOut) {
  Start();
  ASSERT_TRUE(EntersGame());
  std::optional<AuthStatus> answer;
  // No token lasts as long as is demanded here, so a renewal is sent although the present one is
  // still good.
  Account().CheckRefreshAccessToken({kNoOwner, [&](AuthStatus status) { answer = status; }},
                                    /*secondsRequired=*/1'000'000);
  // Comes while the renewal is under way. Its answer is still a success, but the tokens in it
  // belong to somebody who has left and must not be stored.
  Account().ClearTokens({.resetCredentials = true});
  EXPECT_TRUE(Until([&] { return answer.has_value(); }));
  EXPECT_EQ(answer, AuthStatus::Success);
  EXPECT_EQ(Account().AccessToken + Account().RefreshToken, "");
}

TEST_F(AuthenticationManagerTest, ASignInEndsTheOneBeforeIt) {
  ReachLoginPage();
  // Empties the record, so that only requests made after the two taps are counted. A single
  // request for the world list shows that one of the two logins was dropped.
  TakeRequests();
  for (int taps = 0; taps < 2; ++taps) Account().BeginForceGuestLogin();
  ASSERT_TRUE(EntersGame());
  EXPECT_EQ(std::ranges::count(TakeRequests(), "POST /serverlist: 200"), 1);
}

TEST_F(AuthenticationManagerTest, AWorldThatHasMovedIsFoundAgain) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Both stored addresses point to where nothing answers. The world list has to be asked again,
  // and the address found there is stored in their place.
  GameServer4X::LastUsedServerURL = Account().LastServerURL = "wss://localhost:9";
  PropertyStore::Save();
  StartAnew();
  EXPECT_TRUE(EntersGame());
  EXPECT_EQ(Account().LastServerURL, world.game.Url());
}

TEST_F(AuthenticationManagerTest, AWorldThatDoesNotAnswerCanBeLeft) {
  // A second entry in the list makes the client ask for a world and not join the only one there
  // is.
  world.authentication.AddWorld("Elsewhere", "wss://localhost:9");
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_landing_page));
  GameSequence::Instance->ConnectToTharnumServer("wss://localhost:9", "Elsewhere");
  ASSERT_TRUE(Reaches(Page::s_menu_loading_page));
  EXPECT_TRUE(Reaches(Page::s_menu_landing_page));
  GameSequence::Instance->ConnectToTharnumServer("wss://localhost:9", "Elsewhere");
  // Started anew in the middle of the attempt, the client must not try the silent world again by
  // itself but has to offer the choice.
  StartAnew();
  EXPECT_TRUE(Reaches(Page::s_menu_landing_page));

  // What is still on its way does not disturb who signs in.
  world.authentication.Refuse("/serverlist", "server_error");
  LandingPage& page =
      *GuiPageLoader::GetLoadedPage(Page::s_menu_landing_page)->Object().Get<LandingPage>();
  // The list is asked for and the page left before the answer. The failure that then arrives must
  // not bring a page or a message back to the login page during the next two seconds.
  page.RefreshWorldServerList();
  page.ReturnToLoginScreen();
  ASSERT_TRUE(Reaches(Page::s_menu_login_page));
  Frames(40, 0.05);
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_login_page);
}

// It counts as reached only when the login is answered.
TEST_F(AuthenticationManagerTest, AWorldThatOpensAndSaysNothingCanBeLeft) {
  world.authentication.AddWorld("Second world", world.game.Url() + "/second");
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_landing_page));
  // The connection opens here, unlike with an address where nothing listens. If opening alone
  // counted as success, he would wait without end.
  world.game.Hold<Server::AuthRequest>();
  GameSequence::Instance->ConnectToTharnumServer(world.game.Url(), "First");
  ASSERT_TRUE(Reaches(Page::s_menu_loading_page));
  EXPECT_TRUE(Reaches(Page::s_menu_landing_page));
}

// Whatever the list says of it.
TEST_F(AuthenticationManagerTest, WhomHisWorldRefusesIsOfferedOthers) {
  world.authentication.AddWorld("Second world", world.game.Url() + "/second");
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_landing_page));
  for (const int code : {4001, 4013, 4006}) {
    SCOPED_TRACE(code);
    GameSequence::Instance->ConnectToTharnumServer(world.game.Url(), "Local world");
    ASSERT_TRUE(EntersGame());
    // Set before the close, so that each attempt to come back meets the same code.
    world.closesLogins = code;
    world.game.Close(code);
    if (code == 4006) {  // it opens again: his own is tried on meanwhile
      const int logins = GameServer4X::Connection()->GetClient().Openings();
      // More than one further opening is needed to show that his world is tried repeatedly. He
      // then leaves by the button, as this code does not lead to the choice by itself.
      EXPECT_TRUE(
          Until([&] { return GameServer4X::Connection()->GetClient().Openings() > logins + 1; }));
      TapOnceThere("other_world");
    }
    EXPECT_TRUE(Reaches(Page::s_menu_landing_page));
    world.closesLogins = 0;
  }
}

// In the only other one he would be a new player.
TEST_F(AuthenticationManagerTest, WhoseWorldNeedsANewerClientIsPutIntoNoOther) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Leads to the same server under another path, so the world can be joined first and then closed
  // as one that needs a newer client.
  const std::string his = world.game.Url() + "/ancient";
  GameSequence::Instance->LeaveForWorlds();
  ASSERT_TRUE(Reaches(Page::s_menu_landing_page));
  GameSequence::Instance->ConnectToTharnumServer(his, "Ancient world");
  ASSERT_TRUE(EntersGame());
  world.game.Close(4001);
  EXPECT_TRUE(Until([this] {
    const Handle<Text> problem = TextOf("problem");
    return problem && problem->text->find("new version") != std::string::npos;
  }));
  ASSERT_TRUE(Reaches(Page::s_menu_landing_page));
  EXPECT_EQ(Account().LastServerURL, his) << "the next start leads there, too";
  const auto rows = Scenes::FindAll<ConnectToServer>(SceneObject::Inactive::Skipped);
  // The row of his world must be in the list and show its note about the update. Another row with
  // such a note would not do.
  EXPECT_TRUE(std::ranges::any_of(rows, [&](const auto& row) {
    return *row->ServerURL == his && row->Object().Find("update")->ActiveSelf();
  })) << "it says what it needs";
}

// It says nothing while it starts anew.
TEST_F(AuthenticationManagerTest, AfterItsMaintenanceHisOwnWorldIsJoinedByItself) {
  world.authentication.AddWorld("Second world", world.game.Url() + "/second");
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_landing_page));
  GameSequence::Instance->ConnectToTharnumServer(world.game.Url(), "Local world");
  ASSERT_TRUE(EntersGame());
  world.game.Hold<Server::AuthRequest>();
  world.game.Close(4006);
  ASSERT_TRUE(Until([this] { return !IsLoggedIn(); }));
  const int logins = GameServer4X::Connection()->GetClient().Openings();
  ASSERT_TRUE(Until([=] {
    // The first new connection gets no answer to its login. Only a second one proves that the
    // client did not stay with it.
    return GameServer4X::Connection()->GetClient().Openings() > logins + 1;
  })) << "the silent one is left and tried again";
  // A connection that merely opened has not settled the matter, so the choice remains open until
  // the held login is answered.
  EXPECT_TRUE(Account().MayChooseWorld);
  world.game.Release();
  EXPECT_TRUE(EntersGame());
  EXPECT_FALSE(Account().MayChooseWorld);
}

// Each has his city in one of them only.
TEST_F(AuthenticationManagerTest, EachAccountIsLedBackToItsOwnWorld) {
  const std::string first = world.game.Url(), second = first + "/second";
  world.authentication.AddWorld("Second world", second);
  for (const char* email : {"a@c.org", "b@c.org"}) {
    world.authentication.Add({.email = email, .password = "heather"});
  }
  // Demands the page with the choice before joining, so each use also checks that this account has
  // no world remembered yet.
  const auto joins = [&](const std::string& url) {
    ASSERT_TRUE(Reaches(Page::s_menu_landing_page)) << "he is asked";
    GameSequence::Instance->ConnectToTharnumServer(url, "");
    ASSERT_TRUE(EntersGame());
  };
  const auto signIn = [this](const char* email) {
    SignOut::ToLoginPage();
    ASSERT_TRUE(Reaches(Page::s_menu_login_page));
    Account().Username = email;
    Account().Password = "heather";
    Account().BeginEmailAccountLogin();
  };
  Start();
  joins(second);  // the device's guest
  Account().Username = "a@c.org";
  Account().Password = "heather";
  // Another account within the running session also has to be asked for its world; that of the
  // device's guest is not taken over.
  Account().SendEmailAccountLogin({}, {});  // as the pages of the account do
  joins(first);
  signIn("b@c.org");
  joins(second);
  signIn("a@c.org");
  // No choice this time: the account was in the first world before, and is led there although
  // somebody else has just played in the second.
  ASSERT_TRUE(EntersGame());
  EXPECT_EQ(Account().LastServerURL, first);
  SignOut::AsGuest();
  // Waits for the old login to end. Otherwise the next line could be content with the session that
  // is about to close.
  ASSERT_TRUE(Until([this] { return !IsLoggedIn(); }));
  ASSERT_TRUE(EntersGame());
  EXPECT_EQ(Account().LastServerURL, second);
}

TEST_F(AuthenticationManagerTest, WhoHasNoCityInAWorldGetsToTheOthers) {
  world.authentication.AddWorld("Second world", world.game.Url() + "/second");
  world.isNewToPlayers = true;
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_landing_page));
  GameSequence::Instance->ConnectToTharnumServer(world.game.Url(), "Local world");
  // A player without a city never gets to the map, so the way to the other worlds has to be on the
  // page where he would found one.
  ASSERT_TRUE(Reaches(Page::s_menu_initial_player_info));
  TapOnceThere("other_world");
  EXPECT_TRUE(Reaches(Page::s_menu_landing_page));
}

// Who has founded a second city while the first world was closed, wants to go back.
TEST_F(AuthenticationManagerTest, WhoPlaysInOneWorldGetsToTheOthers) {
  world.authentication.AddWorld("Second world", world.game.Url() + "/second");
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_landing_page));
  GameSequence::Instance->ConnectToTharnumServer(world.game.Url(), "Local world");
  ASSERT_TRUE(EntersGame());
  DialogSystem::ShowPage({Page::s_dialog_account_options});
  TapOnceThere("other_world");
  EXPECT_TRUE(Reaches(Page::s_menu_landing_page));
  // The old connection must be finished for good and not merely interrupted, or it would take him
  // back into the world he has left.
  EXPECT_TRUE(GameServer4X::Connection()->IsOver());
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), Page::None);
}

// Two devices with one account would throw each other out every few seconds.
TEST_F(AuthenticationManagerTest, ADeviceThatIsLeftAloneWaitsForThePlayer) {
  Start();
  // Lets a minute of game time pass without a login. A find that gives 0 means that the text
  // begins with "Touch", so it asks for him and does not count down to the next attempt.
  const auto staysAway = [this] {
    const double since = Clock::Time();
    EXPECT_TRUE(Until([=] { return Clock::Time() - since > 60; }));
    return !IsLoggedIn() && TextOf("next_attempt")->text->find("Touch") == 0;
  };
  ASSERT_TRUE(EntersGame());
  // The first close of this kind right after a login is forgiven, and the client comes back
  // without being touched. The second one is not.
  world.game.Close(4004);  // the server has met the last login of a program that was ended
  EXPECT_TRUE(Until([this] { return !IsLoggedIn(); }));
  ASSERT_TRUE(EntersGame());
  world.game.Close(4004);  // so it was another device after all
  EXPECT_TRUE(staysAway()) << "nobody has touched it since the login";
  Hit(Key::Other);
  ASSERT_TRUE(EntersGame());
  Hit(Key::Other);
  // A key was hit since the login, but a game that is paused does not count as one that is being
  // played.
  Scenes::SetPaused(true);
  world.game.Close(4004);
  EXPECT_TRUE(staysAway()) << "another window is in front";
  Scenes::SetPaused(false);
  ASSERT_TRUE(EntersGame());
  Hit(Key::Other);
  world.game.Close(4004);
  EXPECT_TRUE(Until([this] { return !IsLoggedIn(); }));
  EXPECT_TRUE(EntersGame()) << "whoever plays comes back by himself";

  world.game.Close(4004);
  EXPECT_TRUE(staysAway());
  // The finger is held on a button. Taking this for the touch that brings him back would log him
  // in before he lets go.
  finger.Down(On("other_account"));
  EXPECT_TRUE(staysAway()) << "his touch is meant for a button";
  finger.Up();
  EXPECT_TRUE(Reaches(Page::s_menu_login_page));
}

TEST_F(AuthenticationManagerTest, WhoIsInTheGameFollowsHisWorld) {
  Start();
  ASSERT_TRUE(EntersGame());
  int ends = 0;
  SessionEvents::_onShutdown += {kNoOwner, [&] { ++ends; }};
  // Breaks the line with the login held and waits until the client has asked where its world is.
  // TakeRequests empties the record on each poll, so one match in any of them is enough. The
  // frames after it leave time to act on the answer.
  const auto loseWorld = [&] {
    TakeRequests();
    world.game.Hold<Server::AuthRequest>();
    world.game.Cut();
    EXPECT_TRUE(
        Until([&] { return std::ranges::count(TakeRequests(), "POST /serverlist: 200") > 0; }));
    Frames(20, 0.05);
  };
  // The list names the address he is already using, so the session goes on and no end is counted.
  loseWorld();  // but it is where it was
  world.game.Release();
  EXPECT_TRUE(EntersGame());
  EXPECT_EQ(ends, 0);

  GameSequence::Instance->ManualDisconnect();
  ASSERT_TRUE(Until([&] { return ends == 1; }));
  ASSERT_TRUE(EntersGame());
  // Pretends that he last played at another address. The list then names a different one, and the
  // session has to end and begin again there.
  Account().LastServerURL = world.game.Url() + "/before";
  loseWorld();
  EXPECT_TRUE(Until([&] { return ends > 1; }));
  world.game.Release();
  EXPECT_TRUE(EntersGame());
  EXPECT_EQ(Account().LastServerURL, world.game.Url());

  // In place of an environment that is gone, another answers.
  ends = 0;
  // This refusal of the list, unlike a mere failure, ends the session even though the old world
  // might still answer.
  world.authentication.Refuse("/serverlist", "invalid_grant");
  world.game.Hold<Server::AuthRequest>();
  world.game.Cut();
  EXPECT_TRUE(Until([&] { return ends > 0; }));
}

TEST_F(AuthenticationManagerTest, AnEnvironmentThatIsGoneIsLeft) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Both the name and the address of the environment are stored as those of one that no longer
  // answers. The start has to fall back to one that does.
  ServerURL::CurrentEnvironment = "retired";
  ServerURL::ServerRoot = "https://localhost:9";
  Account().TokenExpires = 1;
  PropertyStore::Save();
  StartAnew();
  EXPECT_TRUE(EntersGame());
  EXPECT_EQ(ServerURL::CurrentEnvironment, "local");
}

TEST_F(AuthenticationManagerTest, WhoseAddressIsNotVerifiedMaySignInOtherwise) {
  Start();
  ASSERT_TRUE(EntersGame());
  world.closesLogins = 4003;
  world.game.Close(4003);
  EXPECT_TRUE(IsTold("not verified"));
}

// He has typed nothing that could be wrong.
TEST_F(AuthenticationManagerTest, AGuestWhoseLoginHasRunOutReadsHowHeGoesOn) {
  Start();
  ASSERT_TRUE(EntersGame());
  const int guest = Player();
  // Expects the hint and no dialog, then goes on by the guest button and checks that it is the old
  // account.
  const auto goesOn = [&] {
    ASSERT_TRUE(Reaches(Page::s_menu_login_page));
    EXPECT_TRUE(Until([] { return bool(Search("logged_out", SceneObject::Inactive::Skipped)); }));
    Frames(20, 0.05);
    EXPECT_TRUE(DialogSystem::Empty());
    TapOnceThere("guest");
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Player(), guest);
  };
  world.authentication.EndAccessTokens(/*refreshTokensToo=*/true);
  Account().TokenExpires = 1;
  PropertyStore::Save();
  StartAnew();
  goesOn();
  // The second way to the same page: he leaves for the choice of worlds and from there for the
  // login page.
  GameSequence::Instance->LeaveForWorlds();
  ASSERT_TRUE(Reaches(Page::s_menu_landing_page));
  TapOnceThere("leave");
  goesOn();
}

TEST_F(AuthenticationManagerTest, AServerOutOfOrderCostsNobodyWhatHeHasTyped) {
  world.authentication.Add({.email = "a@c.org", .password = "heather"});
  ReachLoginPage();
  // The failing round comes first, since it ends on the login page, where the second can begin.
  // The second one succeeds and leaves the page.
  for (const bool isMended : {false, true}) {
    world.authentication.Refuse("/auth/token", "server_error");
    Account().Username = "a@c.org";
    Account().Password = "heather";
    Account().BeginEmailAccountLogin();
    // Waits until another attempt is announced. Mending the server at this moment shows that the
    // retry uses what was typed, without a second sign-in.
    ASSERT_TRUE(Until([this] { return *Account().ConnectionRetryCountdown > 0; }));
    if (isMended) world.authentication.Refuse("/auth/token", "");
    EXPECT_TRUE(isMended ? EntersGame() : IsTold("could not be reached"));
    EXPECT_EQ(*Account().Username, "a@c.org");
  }
}

TEST_F(AuthenticationManagerTest, ALateRefusalIsNotForWhoHasSignedInSince) {
  Start();
  ASSERT_TRUE(EntersGame());
  world.authentication.EndAccessTokens(/*refreshTokensToo=*/true);
  DateTime::SetUtcNow(DateTime::UtcNow() + TimeSpan::FromMinutes(1));
  bool isAnswered = false;
  // Asks for a renewal that is bound to be refused, as the refresh token has ended. The next line
  // stores the tokens of another player before the refusal arrives, and they must survive it.
  ServerConnection::RenewAccessToken({kNoOwner, [&](auto) { isAnswered = true; }});
  Account().UpdateAccessToken({"of another player", "his, too", 900});
  EXPECT_TRUE(Until([&] { return isAnswered; }));
  EXPECT_EQ(Account().AccessToken, "of another player");
}

TEST_F(AuthenticationManagerTest, LogsInWithFacebook) {
  const int owner = world.authentication.Add({.facebookId = kFacebookUser});
  ReachLoginPage();
  // The login to the game begins in the network's callback, as it needs the token that the
  // network's sign-in brings.
  SocialState::FacebookLogin("", {kNoOwner, [this] { Account().BeginFacebookAccountLogin(); }}, {});
  ASSERT_TRUE(EntersGame());
  EXPECT_EQ(Player(), owner);
  EXPECT_TRUE(Account().FacebookAccountValid());
}

TEST_F(AuthenticationManagerTest, TheGameServerTellsWhatTheAccountIsLinkedTo) {
  Start();
  ASSERT_TRUE(EntersGame());
  using enum AccountType;
  struct Case {
    AccountType told;
    const char* email;
    const char* facebookId;
    AccountType expected;
  };
  const char *email = "a@c.org", *somebodyElse = "2";
  // Each row gives what the server says, the address, the Facebook id and the type the client
  // should arrive at. A type is lowered when its proof is missing: Full without an id becomes
  // LinkEmail, and LinkEmail without an address becomes Guest. An id of somebody else does not
  // lower it.
  const Case cases[] = {
      {Guest, email, kFacebookUser, Guest},
      {GuestPendingVerification, email, "", GuestPendingVerification},
      {Full, email, kFacebookUser, Full},
      {Full, email, "", LinkEmail},
      {Full, email, somebodyElse, Full},
      {Full, "", kFacebookUser, LinkFacebook},
      {LinkEmail, email, "", LinkEmail},
      {LinkEmail, "", "", Guest},
      {LinkFacebook, "", kFacebookUser, LinkFacebook},
      {LinkFacebook, "", somebodyElse, LinkFacebook},
      {FacebookPendingEmailVerification, email, kFacebookUser, FacebookPendingEmailVerification},
      {FacebookPendingEmailVerification, email, somebodyElse, FacebookPendingEmailVerification}};
  for (const Case& c : cases) {
    SCOPED_TRACE(EnumName(c.told) + " " + c.email + " " + c.facebookId);
    // Each row starts from nothing, so that no address or id of the row before can make it pass.
    Account().ClearTokens({.resetCredentials = true});
    std::optional<AccountType> reached;
    GameServer4X::AuthoriseAccount(
        Server::AuthResponse{.accountType = c.told, .email = c.email, .facebookId = c.facebookId},
        {kNoOwner, [&](AccountType type) { reached = type; }});
    EXPECT_TRUE(Until([&] { return reached.has_value(); }));
    EXPECT_EQ(reached, c.expected);
    // For a guest the id is ignored even when the server sends one. Otherwise it is kept, but a
    // token goes with it only if it is that of the user signed in on this device.
    const std::string user = c.told == Guest ? "" : c.facebookId;
    const bool isHis = user == kFacebookUser;
    EXPECT_EQ(Account().FacebookUserId, user);
    EXPECT_EQ(!Account().FacebookToken.empty(), isHis) << "of nobody else";
    EXPECT_EQ(Account().FacebookAccountLoggedIn, isHis);
  }

  // An answer that comes after the end of the session is not for the next player.
  Account().ClearTokens({.resetCredentials = true});
  GameServer4X::AuthoriseAccount(
      Server::AuthResponse{.accountType = LinkFacebook, .facebookId = kFacebookUser}, {});
  // Cancelling and clearing come before the frames in which the answer could arrive, and nothing
  // of it may then be stored.
  Account().CancelRetry();
  Account().ClearTokens({.resetCredentials = true});
  Frames(10);
  EXPECT_EQ(*Account().AccountType, Guest);
  EXPECT_EQ(Account().FacebookUserId, "");
}

TEST_F(AuthenticationManagerTest, SendsAMailForANewPassword) {
  world.authentication.Add({.email = "a@c.org", .password = "forgotten"});
  ReachLoginPage();
  auto ask = [](const char* email) {
    PasswordResetServer::Email = email;
    PasswordResetServer::AttemptPasswordReset();
  };
  // No account has this address, so it is not kept as the name for the next login. After the mail
  // has been sent, the address is kept.
  ask("b@c.org");
  EXPECT_TRUE(IsTold("no account with this email"));
  EXPECT_EQ(*Account().Username, "");
  world.authentication.Refuse("/account/forgot", "server_error");
  ask("a@c.org");
  EXPECT_TRUE(IsTold("could not be reset"));
  world.authentication.Refuse("/account/forgot", "");
  ask("a@c.org");
  EXPECT_TRUE(IsTold("sent you an email"));
  EXPECT_EQ(*Account().Username, "a@c.org");
}

}  // namespace
