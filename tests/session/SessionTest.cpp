#include <gmock/gmock.h>

#include "core/LoadingScreen.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/native/StandIns.h"
#include "engine/platform/Files.h"
#include "engine/platform/TrustedRoots.h"
#include "net/Client.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Session.h"
#include "session/AuthenticationManager.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"
#include "world/LocalWorld.h"

namespace {

/// The program's own services and session, with the whole local world over secure connections.
class SessionTest : public EngineTest {
 protected:
  SessionTest() {
    Folders::content = CONTENT_FOLDER;
    Folders::persistentData = Folders::temporaryCache = folder;
    StandIns::Provide();
    Files::Write(folder / "trusted.pem", world.certificate->certificate);
    TrustedRoots::additional = folder / "trusted.pem";
    std::string settings;
    for (auto& [name, value] : world.ClientSettings()) {
      settings += (settings.empty() ? "{" : ",") + ("\"" + name + "\": \"" + value + "\"");
    }
    Files::Write(folder / "settings.json", settings + "}");
  }
  ~SessionTest() override { ResetProcess(); }  // before the world ends

  void Start() {
    for (const char* scene : {"services", "states", "s_gui", "session"}) {
      EXPECT_EQ(Load(scene), "");
    }
    AuthenticationManager::BeginAuthentication();
  }
  bool IsLoggedIn() const {
    Handle<ServerConnection> connection = GameServer4X::Connection();
    return connection->LoginComplete &&
           connection->GetClient().ConnectionState() == WebSocket::State::Connected;
  }
  /// A new login, after the seconds that the client leaves between two attempts.
  bool LogsInAgain() {
    GameServer4X::Connection()->LoginComplete = false;
    return TestServer::WaitUntil([&] {
      Frames(1, 0.05);
      return IsLoggedIn();
    });
  }

  LocalWorld world{{.content = CONTENT_FOLDER}};
};

TEST_F(SessionTest, LogsInAndKeepsItsClockInStep) {
  Start();
  ASSERT_TRUE(TestServer::WaitUntil([&] { return IsLoggedIn() && ServerTime::IsTimeSynced; }));
  auto request = world.game.Take<Server::AuthRequest>();
  EXPECT_EQ(request->deviceId, AuthenticationManager::Instance->DeviceIdentifier);
  EXPECT_EQ(*GameServer4X::ServerName, "Local world");
  EXPECT_EQ(GameFacts::AuthServer()->find("https://"), 0u);

  // No file of the player's tells what opens the account.
  for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    std::string text = Files::Read(entry.path()).value_or("");
    EXPECT_EQ(text.find(*request->AccessToken), text.npos) << entry.path();
  }
}

TEST_F(SessionTest, ComesBackAfterEveryEnd) {
  Start();
  ASSERT_TRUE(TestServer::WaitUntil([&] { return IsLoggedIn(); }));
  world.game.Cut();
  EXPECT_TRUE(LogsInAgain());
  EXPECT_FALSE(world.game.Take<Server::RequestInitialData>()->reconnect);
  EXPECT_TRUE(world.game.Take<Server::RequestInitialData>()->reconnect);
  for (int code : {4002, 4005, 4008}) {
    world.game.Close(code);
    EXPECT_TRUE(LogsInAgain()) << code;
  }
  std::string told = Files::Read(folder / "outside_services.txt").value();
  EXPECT_NE(told.find("refreshTokenRequest"), told.npos) << "also where a recent token serves";
}

TEST_F(SessionTest, RenewsATokenThatHasRunOut) {
  Start();
  ASSERT_TRUE(TestServer::WaitUntil([&] { return IsLoggedIn(); }));
  auto first = world.game.Take<Server::AuthRequest>();
  world.authentication.Refuse("/guest/login", "invalid_request");
  DateTime::SetUtcNow(DateTime::UtcNow() + TimeSpan::FromMinutes(1));
  world.game.Close(4002);
  EXPECT_TRUE(LogsInAgain());
  auto second = world.game.Take<Server::AuthRequest>();
  ASSERT_TRUE(second);
  EXPECT_NE(first->AccessToken, second->AccessToken);
}

TEST_F(SessionTest, TriesAgainWhenTheServiceRefuses) {
  world.authentication.Refuse("/guest/login", "invalid_client");
  Start();
  auto& countdown = AuthenticationManager::Instance->ConnectionRetryCountdown;
  EXPECT_TRUE(TestServer::WaitUntil([&] { return *countdown == 4; }));
  world.authentication.Refuse("/guest/login", "");
  EXPECT_TRUE(LogsInAgain());
}

}  // namespace
