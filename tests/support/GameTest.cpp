/*
 * Brings the client up to a finished login against a local world. The constructor loads the
 * services and states, adds its listeners and connects; from there each event triggers the next
 * step. The opened socket sends the AuthRequest, the authorisation sends RequestInitialData, and
 * the acknowledgement of that sets LoginComplete. Until() then runs frames for the test, at a pace
 * that depends on what is under way.
 */
#include "support/GameTest.h"

#include "diagnostics/native/StandIns.h"
#include "net/Client.h"
#include "protocol/ProtoHash.h"
#include "protocol/Session.h"
#include "world/Luck.h"
#include "world/News.h"

namespace {

void LogIn(LocalWorld& world) {
  GameServer4X::Send(Server::AuthRequest{.AccessToken = world.authentication.NewAccessToken(),
                                         .ProtoHash = std::string(Server::ProtoHash)},
                     {}, GameServer4X::Login::NotNeeded);
}

void AskForState() {
  AckHandler complete{kNoOwner, [](int, int status) {
                        GameServer4X::Connection()->LoginComplete = IsHandled(status);
                      }};
  GameServer4X::Send(Server::RequestInitialData(), complete, GameServer4X::Login::NotNeeded);
}

/// On a busy machine, and not because the test holds something back: the client would lose
/// patience.
bool IsSlow(PacketServer& server) {
  constexpr TimeSpan kPatience{5 * TimeSpan::kSecond};
  const Handle<ServerConnection> connection = GameServer4X::Connection();
  return connection && connection->GetClient().LongestWaitingAck() > kPatience &&
         !server.IsHolding();
}

/// Much in little time, but for what others need time for.
double TimeOfFrame(PacketServer& server) {
  // A slow server gets frames of zero seconds, so the client's clock stands still meanwhile.
  // Otherwise a minute of game time takes 1200 frames of 0.05 s, or 12000 while news is on its
  // way.
  return IsSlow(server) ? 0 : News::AreOnTheirWay() ? 0.005 : 0.05;
}

}  // namespace

GameTest::GameTest() {
  Luck::drawn = 0.0f;  // unless the test says otherwise
  Folders::content = ContentFolder();
  Folders::persistentData = Folders::temporaryCache = folder;
  StandIns::Provide();
  EXPECT_EQ(Load("services"), "");
  EXPECT_EQ(Load("states"), "");
  // The listeners are added before Connect(), so that no event of the login can pass unheard.
  GameServer4X::Connection()->_onSocketOpen += {kNoOwner, [this] { LogIn(world); }};
  GameServer4X::_onAuthorised += {kNoOwner, [](const auto&) { AskForState(); }};
  GameServer4X::_onInitialDataRequestResponse +=
      {kNoOwner, [this](const auto&) { hasState = true; }};
  GameServer4X::Instance->Connect(world.game.Url(), "Local world");
  // The initial data and its acknowledgement are separate events, so both are awaited.
  EXPECT_TRUE(TestServer::WaitUntil(
      [this] { return hasState && GameServer4X::Connection()->LoginComplete; }));
}

bool GameTest::Until(const std::function<bool()>& condition) {
  return TestServer::WaitUntil([&] {
    // A condition that holds already costs no frame.
    if (condition()) return true;
    Frames(1, TimeOfFrame(world.game));
    std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the servers' turn
    return condition();
  });
}

GameTest::~GameTest() { ResetProcess(); }  // before the world ends
