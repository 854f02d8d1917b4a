#include <thread>

#include "core/CoroutineUtils.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/native/StandIns.h"
#include "diagnostics/telemetry/Analytics.h"
#include "diagnostics/telemetry/MetricsCollector.h"
#include "diagnostics/telemetry/MetricsSystem.h"
#include "diagnostics/telemetry/NavigationCollector.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Files.h"
#include "enums/GuiPageIdentifier.h"
#include "protocol/Session.h"
#include "support/EngineTest.h"

namespace {

using VNPlugin::Analytics;
using VNPlugin::TelemetryParams;

class TelemetryTest : public EngineTest {
 protected:
  TelemetryTest() {
    Folders::persistentData = folder;
    StandIns::Provide();
  }

  /// The events that have arrived since the last call, a line each.
  std::string Arrived() {
    Analytics::PushTelemetryEvents();
    std::string text = Files::Read(folder / "outside_services.txt").value_or("");
    StandIns::Provide();  // begins a new record
    return text;
  }
};

TEST_F(TelemetryTest, NestedValuesArriveUnderTheirPaths) {
  TelemetryParams button, buttons, all;
  button.Add("name", "Attack");
  // An optional without a value arrives as <null>, and so does the empty set of parameters below.
  button.Add("path", std::optional<std::string>());
  buttons.Add("0", button);
  all.Add("fps", 30);
  all.Add("empty", TelemetryParams());
  all.Add("buttons", buttons);
  // A repeated key does not overwrite: both values arrive, each in its place in the order of
  // adding.
  all.Add("fps", true);
  Analytics::SendTelemetryEvent("plain");
  Analytics::SendTelemetryEvent("page", all);
  // A nested set is flattened. Its size comes first, then each entry under its path: button has
  // two entries and sits under "0" in buttons, which gives buttons.0.size: 2 and buttons.0.name.
  EXPECT_EQ(Arrived(),
            "VNAnalyticsInterface.SendEvent(plain {})\n"
            "VNAnalyticsInterface.SendEvent(page {fps: 30, empty: <null>, buttons.size: 1, "
            "buttons.0.size: 2, buttons.0.name: Attack, buttons.0.path: <null>, fps: True})\n");
}

TEST_F(TelemetryTest, AnErrorOfThePluginCostsOneEventAndOneLine) {
  std::string taken;
  // Stands in for the constructor of native events. The type is its first argument; "bad" fails,
  // and any other type yields an object that answers each call with an empty string.
  NativeBridge::Provide(
      "com.keldra.ashenreach3.analytics.AnalyticsEvent",
      [&](const std::string&, const auto& arguments) -> NativeValue {
        std::string type = std::get<std::string>(arguments.at(0));
        if (type == "bad") throw NativeError("no");
        taken += type + " ";
        return NativeBridge::MakeObject([](auto&, auto&) { return NativeValue(""); });
      });
  for (const char* type : {"first", "bad", "bad", "last"}) Analytics::SendTelemetryEvent(type);
  // As many pushes as events, so that "last" gets through even if a failure ends a push early. The
  // same error comes twice but is logged once.
  for (int i = 0; i < 4; ++i) Analytics::PushTelemetryEvents();
  EXPECT_EQ(taken, "first last ");
  EXPECT_EQ(logged.size(), 1u);
}

TEST_F(TelemetryTest, EventsComeFromAnyThread) {
  constexpr int kEach = 500;
  int taken = 0;
  // Counts the calls that reach the interface, one for each event. The test pushes from its own
  // thread alone while four others send.
  NativeBridge::Provide("com.keldra.ashenreach3.analytics.VNAnalyticsInterface",
                        [&](auto&, auto&) { return ++taken, NativeValue(); });
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([] {
      for (int n = 0; n < kEach; ++n) {
        MetricsCollector::DisconnectedFromServer("Game", 4000 + n, "Unable to connect");
      }
    });
  }
  while (taken < kEach) Analytics::PushTelemetryEvents();
  // The loop above ends once 500 events have arrived, when threads may still be sending. After the
  // join nothing more can be added, so one last push brings the count to 4 x 500 = 2000.
  for (std::thread& thread : threads) thread.join();
  Analytics::PushTelemetryEvents();
  EXPECT_EQ(taken, 4 * kEach);
}

TEST_F(TelemetryTest, TheCatalogueOfEvents) {
  // The other two servers have no function set, so they arrive as <null>.
  GameFacts::AuthServer = {kNoOwner, [] { return std::string("https://auth"); }};
  MetricsCollector::EnteredGame(Server::AccountType::LinkEmail, "s1");
  MetricsCollector::FullDownloadComplete("DownloadFailed", 2, 30, TimeSpan::FromSeconds(12.5));
  MetricsCollector::ServerConnectionError("Chat", std::runtime_error("lost"));
  MetricsCollector::SendGuestLoginRequest(false);
  EXPECT_EQ(Arrived(),
            "VNAnalyticsInterface.SendEvent(enteredGame {accountType: LinkEmail, serverSessionId: "
            "s1, authServer: https://auth, gameServer: <null>, chatServer: <null>})\n"
            "VNAnalyticsInterface.SendEvent(full_download_complete {bundlesDownloaded: 2, "
            "totalBundles: 30, duration: 12.50, status: DownloadFailed})\n"
            "VNAnalyticsInterface.SendEvent(server_error {type: Chat, exception: "
            "std::runtime_error: lost})\n"
            "VNAnalyticsInterface.SendEvent(guestLoginRequest {force: False})\n");
  MetricsCollector::Boot();
  std::string boot = Arrived();
  // The device model depends on the machine, so the comparison ends just before its value.
  EXPECT_NE(boot.find("{buildVersion: 1.0, buildCode: 1, buildConfig: Development, deviceModel: "),
            std::string::npos)
      << boot;
}

class NavigationTest : public TelemetryTest {
 protected:
  // The clock starts at 14:00:00 and moves on with the frames, which makes the timestamps in the
  // events predictable.
  NavigationTest() {
    SceneObject::New("system").Add<CoroutineUtils>();
    SceneObject::New("metrics").Add<MetricsSystem>();
    DateTime::SetUtcNow(DateTime::Of(2024, 3, 5, 14, 0, 0, DateTime::Kind::Utc));
  }

  // Enters a page whose callback adds figures of its own when the page is reported. Only the login
  // page has one, so "tries" shows whose callback ran.
  void Enter(GuiPageIdentifier id, PageCategory category, bool dialog = false) {
    NavigationCollector::OnPageEntered(
        NavigationCollector::Page{id,
                                  category,
                                  {kNoOwner,
                                   [id](TelemetryParams& metrics) {
                                     if (id == GuiPageIdentifier::s_menu_login_page) {
                                       metrics.Add("tries", 2);
                                     }
                                   }}},
        dialog);
  }
  /// What follows the figures of memory in the only event that arrived.
  std::string Event() {
    std::string text = Arrived();
    std::size_t from = text.find("exitID");
    // Drops the last three characters, "})" and the line break. Without an exitID the text comes
    // back whole, so an empty string means that no event was sent.
    return from == text.npos ? text : text.substr(from, text.size() - from - 3);
  }
};

TEST_F(NavigationTest, TellsOfThePageThatWasLeft) {
  Enter(GuiPageIdentifier::s_menu_login_page, PageCategory::City);
  Frames(1, 0.02);
  // The first page replaces none, so there is nothing to report yet.
  EXPECT_EQ(Event(), "");
  GameFacts::LocalPlayerId = {kNoOwner, [] { return std::string("p"); }};
  // Set after the page was entered, hence startingGold 0 and goldOnExit 70 in the event.
  GameFacts::LocalPlayersGold = {kNoOwner, [] { return 70; }};

  SceneObject& panel = SceneObject::New("panel");
  SceneObject& ok = SceneObject::New("ok", panel.GetTransform());
  // 2000 x 0.02 = 40 s on the page, at 50 frames a second. With the frame before, the clock stands
  // at 14:00:40.02 when the button is clicked.
  Frames(2000, 0.02);
  MetricsSystem::Instance->ButtonHasBeenClicked(ok);
  // A lost connection is listed among the buttons, as DISCONNECTED with an empty path.
  NavigationCollector::OnDisconnected();
  Enter(GuiPageIdentifier::s_menu_login_page, PageCategory::City);  // no change
  // Two changes within one frame make one event: it leads from the login page straight to the last
  // page entered, and the loading page does not appear in it.
  Enter(GuiPageIdentifier::s_menu_loading_page, PageCategory::Map);
  Enter(GuiPageIdentifier::s_menu_account_management, PageCategory::Store, true);
  Frames(1, 0.02);
  EXPECT_EQ(Event(),
            "exitID: s_menu_login_page, enterID: s_menu_account_management, exitCategory: City, "
            "enterCategory: Store, startingGold: 0, goldOnExit: 70, time: 40, fps: 50, "
            "pageMetrics.size: 1, pageMetrics.tries: 2, buttons.size: 2, buttons.0.size: 3, "
            "buttons.0.ts: 2024-03-05T14:00:40.0200000Z, buttons.0.name: ok, "
            "buttons.0.path: panel, buttons.1.size: 3, "
            "buttons.1.ts: 2024-03-05T14:00:40.0200000Z, buttons.1.name: DISCONNECTED, "
            "buttons.1.path: , history.size: 1, history.0.size: 3, history.0.name: None, "
            "history.0.category: None, history.0.time: 0");
}

TEST_F(NavigationTest, AClosedDialogLeadsBackToTheMenuPage) {
  Enter(GuiPageIdentifier::s_menu_loading_page, PageCategory::Map);
  Frames(1);
  std::string last;
  for (int i = 0; i < 3; ++i) {
    Enter(GuiPageIdentifier::s_menu_landing_page, PageCategory::VIP, true);
    Frames(1);
    // Reads and discards the event for opening the dialog, so that the next call finds the one for
    // closing it.
    Event();
    // An empty page with the dialog flag closes the dialog, and the page beneath it, the loading
    // page, counts as entered again.
    NavigationCollector::OnPageEntered({}, true);
    Frames(1);
    last = Event();
  }
  EXPECT_NE(last.find("exitID: s_menu_landing_page, enterID: s_menu_loading_page, "
                      "exitCategory: VIP, enterCategory: Map, time: 0"),
            std::string::npos)
      << last;
  // Six pages have been left by now, two in each round, yet the history holds three entries: it is
  // limited and does not grow with each change.
  EXPECT_NE(last.find("history.size: 3"), std::string::npos) << last;
}

}  // namespace
