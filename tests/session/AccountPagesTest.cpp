// What players do on the pages of their account, by touches and keys.
#include "SessionTest.h"
#include "engine/objects/NativeClass.h"
#include "engine/platform/Application.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Selectable.h"
#include "enums/FTUEPhaseTypes.h"
#include "protocol/Account.h"
#include "protocol/Definitions.h"
#include "session/pages/EmailCustomerServices.h"
#include "session/pages/LogoutButton.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GuiPageLoader.h"

namespace {

using Server::AccountType;

// Fixture whose helpers work on what is on screen: a name is looked up among the active objects,
// and taps and keys then go through the same input as a player's. What happens on the server's
// side is set in world. The client hears of it only by an answer, a push or the next login, which
// is why several helpers break the line on purpose.
class AccountPagesTest : public SessionTest {
 protected:
  /// What the player sees under that name; in a dialog, if both that and the page have it.
  static Handle<SceneObject> Seen(const std::string& path) {
    // Without a slash find gives npos, and the minimum makes that the length of the path, so the
    // whole of it is the object's name. For "question/ok" the slash is at 8: an object called
    // "question" is sought, and "ok" below it.
    const std::size_t slash = std::min(path.find('/'), path.size());
    Handle<SceneObject> seen;
    Scenes::VisitAll(SceneObject::Inactive::Skipped, [&](SceneObject& object) {
      if (object.name != path.substr(0, slash)) return false;
      const Handle<SceneObject> found =
          slash < path.size() ? object.Find(path.substr(slash + 1)) : Handle(&object);
      // A later match replaces an earlier one, but an object that has the name and lacks the rest
      // of the path does not wipe out what was found before.
      if (found) seen = found;
      return false;
    });
    return seen;
  }
  bool Shows(const std::string& name) { return bool(Seen(name)); }
  /// By the main menu bar.
  void OpenAccount() {
    TapOnceThere("main_menu/more");
    TapOnceThere("account");
  }
  void TapOnceThere(const std::string& name) {
    // Looks the name up anew at each poll, since the page may still be loading or may be replaced
    // meanwhile. Being visible is not enough: a button that cannot be used yet would swallow the
    // tap.
    auto isThere = [&] {
      const Handle<SceneObject> found = Seen(name);
      return found && found->Get<Selectable>() && found->Get<Selectable>()->CanBeUsed();
    };
    ASSERT_TRUE(Until(isThere)) << name;
    Frames(10, 0.05);  // pages and dialogs grow into their place
    // Read only after the frames above, when the object has its final place; a position taken
    // earlier could lie beside the button.
    const RectTransform& rect = *Seen(name)->GetTransform().AsRect();
    finger.Down(rect.LocalToWorld().Point(rect.LocalRect().Centre()).XY());
    // Press and release fall into different frames, so that both are seen.
    Frames(1);
    finger.Up();
    Frames(1);
  }
  // Replaces the whole text of a field. A failed ASSERT in TapOnceThere leaves only that function,
  // so it is checked here again; otherwise the loop below would use a field that is not there.
  void Enter(const std::string& field, const std::string& text) {
    ASSERT_NO_FATAL_FAILURE(TapOnceThere(field));
    // Backspace takes the character before the caret, so the caret has to stand behind the last
    // one for the field to become empty.
    Hit(Key::End);
    while (!Seen(field)->Get<InputField>()->text->empty()) Hit(Key::Backspace);
    Type(text);
    Hit(Key::Tab);  // Enter would sign in
  }
  // The password comes before its repetition, since a form does not accept a repetition that was
  // typed first.
  void FillIn() {
    Enter("email/field", "aldis@example.com");
    Enter("password/field", "heather");
    Enter("repeat/field", "heather");
  }
  /// By the form of the open page.
  void Register() {
    // Ends with the confirmation of the question that this form asks. The short form asks none, so
    // its tests call FillIn and tap for themselves.
    FillIn();
    TapOnceThere("register");
    TapOnceThere("question/ok");
  }
  /// The server does so, and the line breaks before it can say it.
  void RegisterWithoutAWord() {
    const Authentication::Account account{
        .device = Account().DeviceIdentifier, .email = "aldis@example.com", .isVerified = false};
    // The handler runs long after this function has returned, so it holds copies of the account
    // and of the player's number. The number is taken now, while the session's token is certainly
    // the one in use.
    world.game.On<Server::UpgradeAccount>([=, this, player = Player()](auto&, const auto&) {
      world.authentication.Change(player, account);
      // No status is pushed, so the change made above can reach the client only with its next
      // login.
      world.game.Cut();
    });
  }
  bool Says(const std::string& words) {
    // Polls, because the dialog may open some frames later; until then there is no such text and
    // the handle is empty. Part of the message is enough. The dialog stays open, unlike with Told.
    return Until([&] {
      const Handle<Text> info = TextOf("info");
      return info && info->text->find(words) != std::string::npos;
    });
  }
  /// The player reads it and goes on.
  bool Told(const std::string& words) {
    // Kept in a variable so that the dialog is closed whether or not the words were found. Only
    // the information dialog is closed, and a form behind it stays. The ten frames give it half a
    // second to go.
    const bool isTold = Says(words);
    DialogSystem::CloseCurrentPage(Page::s_dialog_general_info);
    Frames(10, 0.05);
    return isTold;
  }

  /// Whose session it is, for the servers.
  int Player() { return world.authentication.Accepts(Account().AccessToken); }
  /// The player's account becomes this one, and he hears of it with the next login.
  void Become(Authentication::Account account) {
    // Whatever the caller wrote for the device is overwritten, so that the account still belongs
    // to this one and callers need not mention it.
    account.device = Account().DeviceIdentifier;
    world.authentication.Change(Player(), account);
    LoseTheLine();
  }
  /// The network asks him to sign in there, and he cancels that.
  void LinkToFacebookWithoutSignIn() {
    // Set only around the login that Become brings about. The account is then linked on the server
    // while the client has no session with the network. Removing the variable afterwards keeps
    // later sign-ins of the same test out of it.
    setenv("VESHMOOR_standIn_SocialLogin", "Cancelled", 1);
    Become({.facebookId = "1000001"});
    unsetenv("VESHMOOR_standIn_SocialLogin");
  }
  void LoseTheLine() {
    // The count is taken before the cut. Waiting for IsLoggedIn alone could succeed at once, as
    // long as the client has not yet noticed that the line is gone; a higher count proves that a
    // new connection was opened.
    const int before = GameServer4X::Connection()->GetClient().Openings();
    world.game.Cut();
    ASSERT_TRUE(Until([&] {
      return GameServer4X::Connection()->GetClient().Openings() > before && IsLoggedIn();
    }));
  }
};

// The hero is chosen with the line up and the start tapped with the line down, so the wish has to
// outlast the new login.
TEST_F(AccountPagesTest, ANewPlayerChoosesHisHero) {
  world.isNewToPlayers = true;
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_initial_player_info));
  Frames(10, 0.05);
  EXPECT_FALSE(The<Selectable>("start").CanBeUsed());
  TapOnceThere("avatar_card");
  // Held before the cut, so that the new login cannot be answered before the tap. The forty frames
  // keep it waiting for two more seconds, and only Release lets it through.
  world.game.Hold<Server::AuthRequest>();
  world.game.Cut();
  ASSERT_TRUE(Until([this] { return !IsLoggedIn(); }));
  TapOnceThere("start");  // it waits until he is logged in again
  Frames(40, 0.05);
  world.game.Release();
  ASSERT_TRUE(EntersGame());
  EXPECT_EQ(PlayerState::me->Name(), "Aldis");
}

TEST_F(AccountPagesTest, HeroesThatTheServerTellsLateCanBeChosen) {
  // This answer names the phase but brings no definitions, so the page opens without heroes to
  // choose from until the push below.
  world.game.On<Server::RequestInitialData>([](auto& client, const auto&) {
    client.Push(Server::InitialDataRequestResponse{.ftuePhaseType = FTUEPhaseTypes::CreatePlayer});
  });
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_initial_player_info));
  Frames(10, 0.05);
  // The first round brings the heroes and taps one. The second pushes the same definitions again
  // without a tap: the start button stays usable only if the choice survives the list being told
  // anew.
  for (int times = 0; times < 2; ++times) {  // and what he has chosen stays
    const int push = world.game.Push(world.Read<Server::UpdateGameDefinitions>("definitions"));
    ASSERT_TRUE(Until([&] { return world.game.StatusOf(push).has_value(); }));
    if (times == 0) TapOnceThere("avatar_card");
    EXPECT_TRUE(The<Selectable>("start").CanBeUsed());
  }
}

TEST_F(AccountPagesTest, ANewPlayerWhomTheServerRefusesIsToldSo) {
  world.isNewToPlayers = true;
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_initial_player_info));
  ASSERT_TRUE(Until([this] { return IsLoggedIn(); }));
  // Set only after the login, so that it is the request made by the start button that is refused.
  world.game.Refuse<Server::RequestInitialData>();
  TapOnceThere("avatar_card");
  TapOnceThere("start");
  EXPECT_TRUE(Told("could not be founded"));
  EXPECT_TRUE(The<Selectable>("start").CanBeUsed()) << "to try again";
}

// One player's whole way: guest, registered with an unverified address, verified, logged out, and
// back by password. The steps build on each other, so their order matters.
TEST_F(AccountPagesTest, AGuestRegistersLeavesAndComesBack) {
  Start();
  ASSERT_TRUE(EntersGame());
  const std::string player = PlayerState::me->PlayerId;
  OpenAccount();
  ASSERT_TRUE(Reaches(Page::s_menu_guest_login));
  Enter("email/field", "aldis@example.com ");  // as phone keyboards write it
  Enter("password/field", "heather");
  // At this point the repetition is still empty, which counts as different from the password. The
  // next step tries one that differs only in its last letter.
  EXPECT_NE(TextOf("missing")->text->find("not the same"), std::string::npos);
  Enter("repeat/field", "heathen");
  EXPECT_FALSE(The<Selectable>("register").CanBeUsed());
  Enter("repeat/field", "heather");
  EXPECT_EQ(*TextOf("missing")->text, "");
  TapOnceThere("register");
  TapOnceThere("question/ok");
  // Says is used here and not Told, since the dialog is closed separately after the type of the
  // account has been checked behind it.
  ASSERT_TRUE(Says("email"));
  EXPECT_EQ(Account().AccountType, AccountType::GuestPendingVerification);
  DialogSystem::CloseCurrentPage();
  EXPECT_TRUE(Until([this] { return Shows("resend"); }));
  // The space typed after the address must be gone by now.
  EXPECT_EQ(*TextOf("pending_email")->text, "aldis@example.com");
  TapOnceThere("resend");  // in this world he then follows the link at once
  TapOnceThere("question/ok");
  ASSERT_TRUE(Told("on its way"));
  EXPECT_TRUE(Until([this] { return Account().AccountType == AccountType::LinkEmail; }));
  EXPECT_TRUE(Until([this] { return !Shows("resend") && !Shows("register"); }));

  TapOnceThere("options");
  // The first attempt to log out fails, and he has to stay where he is, able to try again.
  world.game.Refuse<Server::LogoutRequest>();
  TapOnceThere("log_out");
  EXPECT_TRUE(Told("could not be reached"));
  // The counter lives in the handler and is kept between calls, hence mutable. The second request
  // breaks the line, as it comes from somebody who is logged out already.
  world.game.On<Server::LogoutRequest>([this, requests = 0](auto&, const auto&) mutable {
    if (++requests == 2) world.game.Cut();  // whoever is logged out gets no further answer
  });
  world.game.Hold<Server::LogoutRequest>();
  // Both taps come while the first request is held, as from an impatient player. Release then lets
  // the server meet them one after the other, and neither the second request nor the broken line
  // may show as an error.
  for (int tap = 0; tap < 2; ++tap) TapOnceThere("log_out");
  Frames(10, 0.05);
  world.game.Release();
  ASSERT_TRUE(Reaches(Page::s_menu_login_page));
  ASSERT_TRUE(Says("account"));  // the device has one that needs a login
  DialogSystem::CloseCurrentPage();
  Frames(10, 0.05);
  EXPECT_TRUE(DialogSystem::Empty()) << "nothing has failed";
  Enter("email/field", " aldis@example.com ");
  Enter("password/field", "bracken");
  TapOnceThere("sign_in");
  ASSERT_TRUE(Says("wrong"));
  DialogSystem::CloseCurrentPage();
  Enter("password/field", "heather");
  TapOnceThere("sign_in");
  ASSERT_TRUE(EntersGame());
  // The same identifier as at the beginning proves that he is back in his old game and has not
  // been given a new one.
  EXPECT_EQ(PlayerState::me->PlayerId, player);
  EXPECT_EQ(Account().AccountType, AccountType::LinkEmail);
}

TEST_F(AccountPagesTest, WhoHasForgottenHisPasswordGetsAMail) {
  world.authentication.Add({.email = "aldis@example.com", .password = "forgotten"});
  Start();
  ASSERT_TRUE(EntersGame());
  // With the prompt wanted and no tokens left, the end of the session leads to the login page.
  // Without these two calls the device would simply be logged in as its guest again.
  Account().PromptFromNowOn();
  Account().ClearTokens({.resetCredentials = true});
  GameSequence::Instance->ManualDisconnect();
  ASSERT_TRUE(Reaches(Page::s_menu_login_page));
  TapOnceThere("forgot");
  Enter("reset/email", "aldis@example.com ");
  TapOnceThere("send");
  EXPECT_TRUE(Told("sent you an email"));
}

// The short form opens as a dialog over the links page. It checks the order in which the passwords
// are typed, and it has to survive a refusal.
TEST_F(AccountPagesTest, TheShortFormRegistersToo) {
  world.authentication.Add({.email = "taken@example.com"});
  Start();
  ASSERT_TRUE(EntersGame());
  OpenAccount();
  TapOnceThere("links");
  TapOnceThere("email_add");
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_registration; }));
  Enter("email/field", "taken@example.com");
  // Deliberately typed before the password. The two texts end up equal, and still the button must
  // stay off until the repetition is typed again.
  Enter("repeat/field", "heather");
  Enter("password/field", "heather");
  // The reference is used across several edits, which holds as long as the same form stays open.
  const Selectable& submit = *Seen("register")->Get<Selectable>();
  EXPECT_FALSE(submit.CanBeUsed()) << "repeated before it was typed";
  Enter("repeat/field", "heather");
  EXPECT_TRUE(submit.CanBeUsed());
  Enter("password/field", "heathen");
  EXPECT_FALSE(submit.CanBeUsed()) << "changed after it was repeated";
  Enter("repeat/field", "heathen");
  // Holds the answer until another dialog lies over the form, then lets it come. Told closes the
  // message with the answer, and the second Told finds the news still there, so the answer has not
  // closed a dialog that merely happened to be in front.
  const auto isToldBehindNews = [this](const std::string& words) {
    world.game.Hold<Server::UpgradeAccount>();
    TapOnceThere("register");
    GeneralInfoDialog::ShowAtOnce({"News", "A storm is coming"});
    EXPECT_TRUE(Says("storm"));
    world.game.Release();
    return Told(words) && Told("storm");  // only the form goes with the answer
  };
  EXPECT_TRUE(isToldBehindNews("already belongs to another account"));
  // Only the address is typed again: after the refusal the form is still open with both passwords
  // in it, and the server's record below shows that they were sent.
  Enter("email/field", "aldis@example.com ");
  EXPECT_TRUE(isToldBehindNews("follow the link"));
  Frames(20, 0.05);
  EXPECT_TRUE(DialogSystem::Empty()) << "told once, and the form is gone";
  EXPECT_TRUE(Shows("email_pending"));
  EXPECT_EQ(world.authentication.Find(Player())->email, "aldis@example.com");
  EXPECT_EQ(world.authentication.Find(Player())->password, "heathen");
  // Opened a second time, the form must not hold the password of the first.
  DialogSystem::ShowPage({Page::s_dialog_registration});
  ASSERT_TRUE(Until([this] { return Shows("form"); }));
  EXPECT_EQ(*Seen("password/field")->Get<InputField>()->text, "");
}

// The server says again what he may not have heard.
TEST_F(AccountPagesTest, ARegistrationCountsAlsoWhenTheLineBreaksBeforeTheAnswer) {
  Start();
  ASSERT_TRUE(EntersGame());
  // The line is cut before the status is pushed, so the answer belongs to a request whose
  // connection is already gone.
  world.game.On<Server::UpgradeAccount>([this](auto& client, const auto&) {
    world.game.Cut();
    client.Push(Server::UpgradeAccountStatus());
  });
  OpenAccount();
  Register();
  EXPECT_TRUE(Told("follow the link"));
  // A second in which a late message of failure would appear, if the broken line were still taken
  // for one.
  Frames(20, 0.05);
  EXPECT_TRUE(DialogSystem::Empty()) << "nobody says any more that it has failed";
}

TEST_F(AccountPagesTest, ARegistrationCountsAlsoWhenOnlyTheNextLoginTellsOfIt) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Nothing is ever pushed here. The client has to conclude from the next login, which names the
  // address as pending, that its request arrived.
  RegisterWithoutAWord();
  OpenAccount();
  Register();
  EXPECT_TRUE(Told("follow the link"));
}

TEST_F(AccountPagesTest, TheShortFormIsGoneOnceTheNextLoginTellsOfTheRegistration) {
  Start();
  ASSERT_TRUE(EntersGame());
  RegisterWithoutAWord();
  OpenAccount();
  TapOnceThere("links");
  TapOnceThere("email_add");
  FillIn();
  // No question follows in this form. The login that tells of the registration has to close the
  // form as well as bring the message.
  TapOnceThere("register");
  EXPECT_TRUE(Told("follow the link"));
  Frames(20, 0.05);
  EXPECT_TRUE(DialogSystem::Empty());
}

TEST_F(AccountPagesTest, ACorrectedAddressThatIsLostWithTheLineIsNotTakenForTheOldOne) {
  Start();
  ASSERT_TRUE(EntersGame());
  Become({.email = "aldsi@example.com", .isVerified = false});
  world.game.On<Server::UpgradeAccount>([this](auto&, const auto&) { world.game.Cut(); });
  OpenAccount();
  Register();
  EXPECT_TRUE(Told("could not be reached"));
  EXPECT_EQ(*Account().PendingEmail, "aldsi@example.com");
}

// The game waited in his pocket meanwhile.
TEST_F(AccountPagesTest, WhoComesBackFromHisMailIsRegistered) {
  Start();
  ASSERT_TRUE(EntersGame());
  Become({.email = "aldis@example.com", .isVerified = false});
  OpenAccount();
  ASSERT_TRUE(Until([this] { return Shows("pending"); }));
  // The same address, now without isVerified = false, stands for the link having been followed.
  // The open page has to change by itself when the login tells of it.
  Become({.email = "aldis@example.com"});
  EXPECT_TRUE(Until([this] { return Shows("registered"); }));
  EXPECT_FALSE(Shows("register"));
}

TEST_F(AccountPagesTest, AQuestionInFrontOfAFormLeavesItAsItIs) {
  Start();
  ASSERT_TRUE(EntersGame());
  DialogSystem::ShowPage({Page::s_dialog_email_registration});
  ASSERT_TRUE(Until([this] { return Shows("form"); }));
  Register();
  ASSERT_TRUE(Says("email"));
  // The server has the password that was typed before the question was opened, so the form was not
  // emptied when the question came in front of it.
  EXPECT_EQ(world.authentication.Find(Player())->password, "heather");
}

// Goes through three outcomes on one page: the network's sign-in is cancelled, the server refuses
// the link, and the server accepts it.
TEST_F(AccountPagesTest, APlayerLinksHisFacebookAccount) {
  Start();
  ASSERT_TRUE(EntersGame());
  OpenAccount();
  TapOnceThere("links");
  setenv("VESHMOOR_standIn_SocialLogin", "Cancelled", 1);
  TapOnceThere("facebook_add");
  EXPECT_TRUE(Told("could not be reached"));
  unsetenv("VESHMOOR_standIn_SocialLogin");

  // The answer is copied into the handler, which outlives this call. Each use replaces the handler
  // set before.
  const auto answerWith = [this](Server::UpgradeToFacebookAccountStatus answer) {
    world.game.On<Server::UpgradeToFacebookAccount>(
        [answer](auto& client, const auto&) { client.Push(answer); });
  };
  // The network's sign-in succeeds here and only the server says no, so what the client had stored
  // of the network's user has to be taken back. Joining both strings checks in one comparison that
  // each is empty.
  answerWith({.status = 5});
  TapOnceThere("facebook_add");
  EXPECT_TRUE(Told("already connected"));
  EXPECT_EQ(Account().FacebookUserId + Account().FacebookToken, "");
  EXPECT_TRUE(Shows("facebook_missing"));

  answerWith({.status = 0});
  TapOnceThere("facebook_add");
  EXPECT_TRUE(Told("registered"));
  EXPECT_EQ(*Account().AccountType, AccountType::LinkFacebook);
  EXPECT_FALSE(Shows("facebook_add"));
  EXPECT_EQ(*TextOf("facebook_name")->text, "Robin Fields");
}

// Where the line has broken before it was acknowledged, the server tells of the link again.
TEST_F(AccountPagesTest, LinkingFacebookLeavesTheAddressThatWaitsForItsLink) {
  Start();
  ASSERT_TRUE(EntersGame());
  Become({.email = "aldis@example.com", .isVerified = false});
  // The same success comes twice. The repetition must neither disturb the page nor take away the
  // address that still waits to be verified.
  world.game.On<Server::UpgradeToFacebookAccount>([](auto& client, const auto&) {
    client.Push(Server::UpgradeToFacebookAccountStatus());
    client.Push(Server::UpgradeToFacebookAccountStatus());
  });
  OpenAccount();
  TapOnceThere("links");
  TapOnceThere("facebook_add");
  EXPECT_TRUE(Told("registered"));
  EXPECT_TRUE(Shows("facebook_out"));
  EXPECT_TRUE(Shows("email_pending"));
}

// The next login tells what came of it.
TEST_F(AccountPagesTest, NobodyWaitsForAnAnswerThatIsLostWithTheLine) {
  Start();
  ASSERT_TRUE(EntersGame());
  // The server makes the link but never answers. The id may be absent from the request, hence the
  // empty default.
  world.game.On<Server::UpgradeToFacebookAccount>([&](auto&, const auto& request) {
    world.authentication.Change(Player(), {.device = Account().DeviceIdentifier,
                                           .facebookId = request.userId.value_or("")});
    world.game.Cut();
  });
  OpenAccount();
  TapOnceThere("links");
  TapOnceThere("facebook_add");
  EXPECT_TRUE(Until([this] { return Shows("facebook_out"); }));
  // Besides the new state the waiting sign has to go, although the answer it waited for will not
  // come.
  EXPECT_TRUE(Until([this] { return !Shows("busy"); }));
}

TEST_F(AccountPagesTest, WhoSignsOutOfOneOfTwoAccountsPlaysOn) {
  Start();
  ASSERT_TRUE(EntersGame());
  const int player = Player();
  Become({.email = "aldis@example.com", .facebookId = "1000001"});
  // An address and a network together make the account Full, so signing out of one leaves the
  // other to play with.
  ASSERT_EQ(*Account().AccountType, AccountType::Full);
  OpenAccount();
  ASSERT_TRUE(Reaches(Page::s_menu_account_management));
  TapOnceThere("email_out");
  EXPECT_TRUE(Until([this] { return Shows("email_in"); }));
  // Signing out of the address must leave a session that can log in again by itself: the same
  // player, and still the same page.
  LoseTheLine();
  EXPECT_EQ(Player(), player);
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_account_management);

  TapOnceThere("facebook_out");
  EXPECT_TRUE(Until([this] { return Shows("facebook_in"); }));
  setenv("VESHMOOR_standIn_SocialLogin", "Cancelled", 1);
  TapOnceThere("facebook_in");
  EXPECT_TRUE(Told("could not be reached"));
  unsetenv("VESHMOOR_standIn_SocialLogin");
  EXPECT_TRUE(Shows("facebook_in")) << "the account is linked all the same";
  // With the network signed out as well, this was the last way in. It therefore asks first, and
  // then ends the session.
  TapOnceThere("email_out");  // the last one
  TapOnceThere("question/ok");
  ASSERT_TRUE(Reaches(Page::s_menu_login_page));
  EXPECT_EQ(Account().AccessToken + *Account().Username + Account().FacebookUserId, "");
  // The hint is for guests, who can simply go on; his account is linked and needs a sign-in.
  EXPECT_FALSE(Shows("logged_out"));
  Frames(20, 0.05);
  EXPECT_FALSE(GuiPageLoader::IsLoaded(Page::s_menu_account_management));
}

// As a guest he would begin a new, empty one.
TEST_F(AccountPagesTest, WhoseGameIsLinkedToFacebookIsNoGuest) {
  Start();
  ASSERT_TRUE(EntersGame());
  // The client has no token of the network here, so it has to know from the login alone that the
  // game is linked.
  LinkToFacebookWithoutSignIn();
  DialogSystem::ShowPage({Page::s_dialog_account_options});
  TapOnceThere("log_out");
  ASSERT_TRUE(Reaches(Page::s_menu_login_page));
  Frames(20, 0.05);
  EXPECT_FALSE(Shows("logged_out"));
}

TEST_F(AccountPagesTest, NorIsHeOnceHisLoginHasRunOut) {
  Start();
  ASSERT_TRUE(EntersGame());
  LinkToFacebookWithoutSignIn();
  world.authentication.EndAccessTokens(/*refreshTokensToo=*/true);
  // An expiry long past makes the stored token count as run out at the next start, and the refresh
  // token is refused by the line above. Saving is needed because the new start reads what is
  // stored.
  Account().TokenExpires = 1;
  PropertyStore::Save();
  StartAnew();
  ASSERT_TRUE(Reaches(Page::s_menu_login_page));
  EXPECT_TRUE(Told("could not be logged in"));
  EXPECT_FALSE(Shows("logged_out"));
}

TEST_F(AccountPagesTest, ANewGameTakesANewAccount) {
  Start();
  ASSERT_TRUE(EntersGame());
  const int before = Player();
  // The same way each time: the options from the page behind, the entry for a new game, then its
  // question.
  auto beginAnew = [this] {
    TapOnceThere("more/options");
    TapOnceThere("new_game");
    TapOnceThere("question/ok");
  };
  // The first request is refused. Each later one empties the account, its device included, so that
  // the next login finds none for this device and a new one is made.
  world.game.On<Server::RemoveAccount>([this, tries = 0](auto& client, const auto&) mutable {
    if (++tries == 1) throw PacketServer::Refusal(1);
    world.authentication.Change(client.account, {});
  });
  OpenAccount();
  beginAnew();
  EXPECT_TRUE(Told("could not be reached"));
  EXPECT_EQ(Player(), before);

  world.game.Hold<Server::RemoveAccount>();
  beginAnew();
  Frames(20, 0.05);
  // The dialog that sent the request is gone when the answer comes, and the new game has to begin
  // all the same.
  GuiPageLoader::UnloadPage(Page::s_dialog_account_options);  // where memory is short
  Frames(2);
  world.game.Release();
  // Accounts are numbered upwards, so a higher number means a new account.
  EXPECT_TRUE(Until([&] { return Player() > before; }));
  EXPECT_TRUE(EntersGame());
  EXPECT_FALSE(GuiPageLoader::IsLoaded(Page::s_menu_guest_login));

  // Also where somebody else has been a guest on the device, and for who has an address.
  const int other = world.authentication.Add({.device = Account().DeviceIdentifier});
  Become({.email = "aldis@example.com"});
  DialogSystem::ShowPage({Page::s_dialog_account_options});
  TapOnceThere("new_game");
  // The question names the address, so that he sees which account he is about to give up.
  EXPECT_TRUE(Until([this] {
    const Handle<SceneObject> message = Seen("question/message");
    return message && message->Get<Text>()->text->find("aldis@") != std::string::npos;
  }));
  TapOnceThere("question/ok");
  // Compared with the other guest's number and not with his own: being logged in to that older
  // account of the same device would be wrong, too.
  EXPECT_TRUE(Until([&] { return Player() > other; }));
  EXPECT_TRUE(EntersGame());
}

TEST_F(AccountPagesTest, AnotherAccountBeginsAnotherSession) {
  const int other = world.authentication.Add({.email = "b@example.com", .password = "bracken"});
  Start();
  ASSERT_TRUE(EntersGame());
  const int guest = Player();
  const std::string player = PlayerState::me->PlayerId;
  int ends = 0;
  SessionEvents::_onShutdown += {kNoOwner, [&] { ++ends; }};
  // The name is tapped twice: first on the page, then in the dialog, whose button is preferred by
  // Seen once it is open.
  auto signIn = [this](const char* password) {
    TapOnceThere("sign_in");
    ASSERT_TRUE(Until(
        [] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_email_registration; }));
    Enter("email/field", "b@example.com ");
    Enter("password/field", password);
    TapOnceThere("sign_in");
  };
  OpenAccount();
  signIn("heather");
  EXPECT_TRUE(Told("wrong"));
  EXPECT_EQ(Player(), guest);
  EXPECT_EQ(*Account().Username, "");
  EXPECT_EQ(ends, 0);
  signIn("bracken");
  // Waits for the old session to end first. EntersGame alone might be satisfied by the game that
  // is still running.
  EXPECT_TRUE(Until([&] { return ends > 0; }));
  EXPECT_TRUE(EntersGame());
  EXPECT_EQ(Player(), other);
  EXPECT_NE(PlayerState::me->PlayerId, player) << "with a game of its own";
}

// What he typed on the way into his game says nothing about whose game it is.
TEST_F(AccountPagesTest, AnAddressTypedEarlierIsNotThatOfThePresentGame) {
  const int byMail = world.authentication.Add({.email = "b@example.com", .password = "bracken"});
  const int byFacebook = world.authentication.Add({.facebookId = "1000001"});
  Start();
  ASSERT_TRUE(EntersGame());
  Account().PromptFromNowOn();
  Account().ClearTokens({.resetCredentials = true});
  GameSequence::Instance->ManualDisconnect();
  // This attempt fails and leaves the address behind, and he then enters with the network's
  // account, which has nothing to do with it.
  Enter("email/field", "b@example.com");
  Enter("password/field", "heather");
  TapOnceThere("sign_in");
  ASSERT_TRUE(Told("wrong"));
  TapOnceThere("facebook");
  ASSERT_TRUE(EntersGame());
  ASSERT_EQ(Player(), byFacebook);

  int ends = 0;
  SessionEvents::_onShutdown += {kNoOwner, [&] { ++ends; }};
  OpenAccount();
  TapOnceThere("sign_in");
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_email_registration; }));
  // Only the password is typed, so the form must already offer the earlier address. Signing in
  // with it has to count as a change of account and not as the present player's own login.
  Enter("password/field", "bracken");
  TapOnceThere("sign_in");
  EXPECT_TRUE(Until([&] { return ends > 0; }));
  EXPECT_TRUE(EntersGame());
  EXPECT_EQ(Player(), byMail);
}

// The network's own screen may keep him waiting while he goes in another way.
TEST_F(AccountPagesTest, ALateAnswerOfFacebookLeavesAGuestInHisGame) {
  Start();
  ASSERT_TRUE(EntersGame());
  Account().PromptFromNowOn();
  Account().ClearTokens({.resetCredentials = true});
  GameSequence::Instance->ManualDisconnect();
  bool isLoggedIn = false, isAsked = false;
  // Plays the network's part. A login succeeds at once, while "get", which asks for the profile,
  // is only noted and left without an answer until the test sends one.
  NativeBridge::Provide(
      "com.keldra.ashenreach3.marketing.SocialNetwork",
      [&](const std::string& method, const std::vector<NativeValue>&) -> NativeValue {
        if (method == "isInitialised") return true;
        if (method == "isLoggedIn") return isLoggedIn;
        if (method == "accessToken") return "token";
        if (method == "userId") return "1000001";
        // The comparison on the right sets the flag to true for logIn and to false for logOut.
        if (method == "logIn" || method == "logOut") isLoggedIn = method == "logIn";
        if (method == "logIn") NativeBridge::Send("FacebookPlugin", "OnLogInAnswered", "");
        if (method == "get") isAsked = true;
        return {};
      });
  TapOnceThere("facebook");
  ASSERT_TRUE(Until([&] { return isAsked; }));
  TapOnceThere("guest");
  ASSERT_TRUE(EntersGame());
  const int guest = Player();
  NativeBridge::Send("FacebookPlugin", "OnProfileAnswered",
                     R"({"name": "Robin Fields", "email": "robin@example.com"})");
  // Two seconds in which the late profile could still start a login. He has to stay on the map as
  // the same guest.
  Frames(40, 0.05);
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_city_map);
  EXPECT_EQ(Player(), guest);
  EXPECT_EQ(Account().FacebookUserId, "");
}

TEST_F(AccountPagesTest, TheMailToSupportTellsWhoAsks) {
  Start();
  ASSERT_TRUE(EntersGame());
  std::string mail;
  Application::addressOpener = {kNoOwner, [&](const std::string& address) { mail = address; }};
  // As 32 bits without a sign, -2 is 4294967294, or FFFFFFFE in hexadecimal, which is how the code
  // stands in the mail.
  const int push = world.game.Push(Server::CustomerServicesData{.segment = -2});
  ASSERT_TRUE(Until([&] { return world.game.StatusOf(push).has_value(); }));
  OpenAccount();
  TapOnceThere("options");
  TapOnceThere("support");
  // All of the address is percent-encoded: %40 is the at sign, %20 a space, %3A a colon and %0A a
  // new line.
  const std::string start = "mailto:support%40example.com?subject=I%20need%20help&body=Please";
  EXPECT_EQ(mail.substr(0, start.size()), start);
  for (const std::string& line :
       {"Player%3A%20Aldis%0AAccount%3A%20" + PlayerState::me->PlayerId + "%0ADevice%3A%20",
        std::string("%0AWorld%3A%20Local%20world%0AModel%3A%20"),
        std::string("%0ACode%3A%200xFFFFFFFE%0A%0APlease")}) {
    EXPECT_NE(mail.find(line), mail.npos) << line << "\n" << mail;
  }

  // No login has taken place yet, so the mail names no account, but the code told in the last
  // session is still there.
  StartAnew();  // and is known before the login
  const std::string early = EmailCustomerServices::GetEmailString();
  EXPECT_NE(early.find("%3A%20No%20account%0ADevice"), early.npos) << early;
  EXPECT_NE(early.find("0xFFFFFFFE"), early.npos);
}

// From the loading page, whatever the line does.
TEST_F(AccountPagesTest, AnotherAccountIsAskedFor) {
  Start();
  ASSERT_TRUE(EntersGame());
  const int guest = Player();
  const std::function<void()> troubles[] = {
      [] {  // the line is being renewed
        GameServer4X::Connection()->_onResumeReconnect();
        GameServer4X::Connection()->ForceDisconnect(true);
      },
      [this] { world.game.Close(4005); }};  // the next attempt is due
  for (const auto& trouble : troubles) {
    SCOPED_TRACE(&trouble - troubles);
    // Logins stay unanswered, which keeps him on the loading page after either trouble.
    world.game.Hold<Server::AuthRequest>();
    trouble();
    ASSERT_TRUE(Reaches(Page::s_menu_loading_page));
    LoadingPage::SetError(ConnectionErrors::ConnectionLost, "lost");
    SessionTest::TapOnceThere("other_account");
    ASSERT_TRUE(Reaches(Page::s_menu_login_page));
    // Ten seconds, in which no attempt to connect that was still due may draw him away from the
    // login page.
    Frames(200, 0.05);
    EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_login_page);
    EXPECT_TRUE(Shows("logged_out"));
    Enter("email/field", "b@example.com");
    Enter("password/field", "heather");
    TapOnceThere("sign_in");
    EXPECT_TRUE(Told("wrong"));
    // Has to come before the new start, whose login would otherwise be held as well.
    world.game.Release();
    StartAnew();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Player(), guest) << "he had no other account";
  }
}

TEST_F(AccountPagesTest, TheLogoutButtonForgetsTheAccountsItIsFor) {
  Start();
  ASSERT_TRUE(EntersGame());
  const int player = Player();
  Become({.email = "aldis@example.com"});
  int ends = 0;
  SessionEvents::_onShutdown += {kNoOwner, [&] { ++ends; }};
  // The button stands alone, without a page around it. As it is made, it ends the session but
  // leaves the credentials, so the same player comes back. Once ResetCredentials names the
  // address, the same click leads to the login page.
  LogoutButton& button = SceneObject::New("button").Add<LogoutButton>();
  button.OnClick();
  EXPECT_TRUE(Until([&] { return ends > 0; }));
  ASSERT_TRUE(EntersGame());
  EXPECT_EQ(Player(), player);
  button.ResetCredentials = AccountType::LinkEmail;
  button.OnClick();
  EXPECT_TRUE(Reaches(Page::s_menu_login_page));
  EXPECT_EQ(*Account().Username, "");
}

}  // namespace
