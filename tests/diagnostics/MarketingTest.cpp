#include "core/CoroutineUtils.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/native/EventTrackerPlugin.h"
#include "diagnostics/native/FacebookPlugin.h"
#include "diagnostics/native/InstallAttributionPlugin.h"
#include "diagnostics/native/StandIns.h"
#include "engine/platform/Application.h"
#include "engine/platform/Files.h"
#include "support/EngineTest.h"

namespace {

class MarketingTest : public EngineTest {
 protected:
  MarketingTest() { Start("true"); }

  void Start(const std::string& active, const std::string& logIn = "Success") {
    Restart();
    Folders::persistentData = folder;
    Files::Write(folder / "settings.json",
                 R"({"attribution_DevKey": "key-1", "installAttribution_ApiKey": "key-2",
                     "installAttribution_Active": ")" +
                     active + R"(", "facebook_EventsActive": ")" + active +
                     R"(", "standIn_SocialLogin": ")" + logIn + "\"}");
    StandIns::Provide();
    SceneObject::New("system").Add<CoroutineUtils>();
    SceneObject::New("FacebookPlugin").Add<FacebookPlugin>();
  }
  void KnowPlayer() {
    GameFacts::LocalPlayerId = {kNoOwner, [] { return std::string("player-7"); }};
  }
  /// What the services were told since the last call.
  std::string Told() {
    // No file means that nothing was told, which reads as an empty string.
    std::string text = Files::Read(folder / "outside_services.txt").value_or("");
    std::filesystem::remove(folder / "outside_services.txt");
    return text;
  }
};

TEST_F(MarketingTest, OneServiceWaitsForThePlayerAndTheOthersDoNot) {
  using Tracker = EventTrackerPlugin;
  SceneObject& object = SceneObject::New("tracker");
  object.Add<Tracker>();
  object.Add<InstallAttributionPlugin>();
  Frames(2);
  EXPECT_EQ(Told(),
            "Attribution.initialise((secret))\nAttribution.setAppId(com.keldra.AshenreachIII)\n"
            "SocialNetwork.initialise()\nInstallAttribution.connect((secret))\n"
            "SocialNetwork.activateApp()\nSocialNetwork.fetchDeferredAppLinkData()\n");
  // No player is known yet, so the event is held back. Once there is one, the next frame sends the
  // user id first and then the event, which carries that id.
  Tracker::TrackEvent(Tracker::Event::InitialLogin);
  EXPECT_EQ(Told(), "");
  KnowPlayer();
  Frames(1);
  EXPECT_EQ(Told(),
            "Attribution.setCustomerUserId(player-7)\n"
            "Attribution.trackEvent(af_login {af_customer_user_id: player-7})\n");
  // One event reaches three services, each under its own name and with its own parameters; the
  // player's id goes to Attribution alone.
  Tracker::TrackEvent(Tracker::Event::CastleUpgrade, Tracker::Param::Level, "12");
  EXPECT_EQ(Told(),
            "Attribution.trackEvent(af_level_achieved {af_level: 12, af_customer_user_id: "
            "player-7})\n"
            "SocialNetwork.logEvent(fb_mobile_level_achieved {fb_level: 12})\n"
            "InstallAttribution.sendEvent(tj_level_achieved, 12)\n");
}

TEST_F(MarketingTest, PurchasesNeedAPriceThatIsANumber) {
  KnowPlayer();
  SceneObject::New("tracker").Add<InstallAttributionPlugin>();
  Frames(1);
  // Discards the calls made at the start, so that the next comparison sees the purchase alone.
  Told();
  // Attribution takes the price as text and is told anyway. The other two need a number, so "a
  // lot" keeps them out and "4.99" below lets them in.
  EventTrackerPlugin::TrackPurchase("gold_100", "EUR", "a lot", 1);
  EXPECT_EQ(Told(),
            "Attribution.trackEvent(af_purchase {af_content_id: gold_100, af_currency: EUR, "
            "af_revenue: a lot, af_quantity: 1, af_customer_user_id: player-7})\n");
  EventTrackerPlugin::TrackPurchase("gold_100", "EUR", "4.99", 1);
  EXPECT_EQ(Told(),
            "Attribution.trackEvent(af_purchase {af_content_id: gold_100, af_currency: EUR, "
            "af_revenue: 4.99, af_quantity: 1, af_customer_user_id: player-7})\n"
            "SocialNetwork.logPurchase(4.99, EUR, purchase {fb_content_id: gold_100, "
            "fb_num_items: 1})\nInstallAttribution.reportTransaction(gold_100, EUR, 1, 4.99)\n");
}

TEST_F(MarketingTest, ServicesThatAreSwitchedOffHearNothing) {
  Start("false");
  KnowPlayer();
  SceneObject::New("tracker").Add<InstallAttributionPlugin>();
  Frames(1);
  EventTrackerPlugin::TrackEvent(EventTrackerPlugin::Event::FtueComplete);
  // The record was not emptied after the start, so this also shows that the two services switched
  // off were not even initialised. Attribution has no such switch in the settings and still hears
  // the event.
  EXPECT_EQ(Told(),
            "Attribution.trackEvent(af_tutorial_completion {af_customer_user_id: player-7})\n");
}

class FacebookTest : public MarketingTest {
 protected:
  void LogIn(const std::string& expectedUserId) {
    outcome = "";
    FacebookPlugin::LogIn(expectedUserId, {kNoOwner, [this] { outcome = "in"; }}, cancelled);
    Frames(3);
  }
  /// The network answers every question for a profile so.
  void AnswerProfile(const std::string& json) {
    // The answer is handed over without a frame in between, so the plugin gets this text while its
    // login is still under way.
    FacebookPlugin::LogIn({}, {kNoOwner, [this] { outcome = "in"; }}, cancelled);
    Scenes::FindFirst<FacebookPlugin>()->OnProfileAnswered(json);
  }

  std::string outcome;
  // The code becomes a number, so a test can compare "error 1" (another user than expected) or
  // "error 3" (a profile without an address) as text.
  FacebookPlugin::Cancelled cancelled{kNoOwner, [this](FacebookPlugin::ErrorCode code) {
                                        outcome = "error " + std::to_string(int(code));
                                      }};
};

TEST_F(FacebookTest, LogsInTheExpectedUserOnly) {
  EXPECT_EQ(FacebookPlugin::Token() + FacebookPlugin::UserId(), "");
  LogIn("");
  EXPECT_EQ(outcome, "in");
  EXPECT_EQ(FacebookPlugin::Name + FacebookPlugin::Email, "Robin Fieldsrobin@example.com");
  LogIn(FacebookPlugin::UserId());
  EXPECT_EQ(outcome, "in");
  // A login that succeeds for the wrong user is undone, so nobody is logged in afterwards.
  LogIn("somebody else");
  EXPECT_EQ(outcome, "error 1");
  EXPECT_FALSE(FacebookPlugin::IsLoggedIn());
  FacebookPlugin::LogOut();
  EXPECT_EQ(FacebookPlugin::Name + FacebookPlugin::Email, "");

  Start("true", "Cancelled");
  LogIn("");
  EXPECT_EQ(outcome, "error 0");
}

TEST_F(FacebookTest, AProfileWithoutAnAddressLogsOut) {
  // The address is missing, the address is empty beside an error, the text is no JSON, or it is
  // JSON but no object: the result is the same for each.
  for (const char* json :
       {R"({"name": "Robin"})", R"({"error": {}, "name": "", "email": ""})", "no answer", "[]"}) {
    LogIn("");
    AnswerProfile(json);
    EXPECT_EQ(outcome, "error 3") << json;
    EXPECT_FALSE(FacebookPlugin::IsLoggedIn());
    Frames(1);
  }
}

TEST_F(FacebookTest, WhoLogsOutMeanwhileIsNotLoggedIn) {
  LogIn("");
  FacebookPlugin::LogIn({}, {kNoOwner, [this] { outcome = "in"; }}, cancelled);
  // Logging out while the login is pending reports error 0, as a cancelled login does, and the
  // frames that follow must not fill in the name or address.
  FacebookPlugin::LogOut();
  Frames(3);
  EXPECT_EQ(outcome, "error 0");
  EXPECT_EQ(FacebookPlugin::Name + FacebookPlugin::Email, "");
}

TEST_F(FacebookTest, InvitesFriendsAfterLoggingIn) {
  std::vector<std::string> invited;
  // Nobody is logged in yet, so the invitation logs in first and then asks for the friends; hence
  // four frames where a login is given three.
  FacebookPlugin::Invite({kNoOwner, [&](const std::vector<std::string>& ids) { invited = ids; }},
                         cancelled);
  Frames(4);
  EXPECT_EQ(invited, (std::vector<std::string>{"1000002", "1000003"}));
  // An "error" key counts even when its text is empty. The two expected codes differ, so a result
  // left over from the first round cannot pass for the second.
  for (auto [json, error] :
       {std::pair(R"({"cancelled": true})", "error 0"), std::pair(R"({"error": ""})", "error 4")}) {
    FacebookPlugin::Invite({}, cancelled);
    Scenes::FindFirst<FacebookPlugin>()->OnAppRequestAnswered(json);
    EXPECT_EQ(outcome, error);
  }
}

}  // namespace
