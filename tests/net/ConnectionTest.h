#pragma once

#include <functional>
#include <thread>

#include "PacketPeer.h"
#include "engine/objects/SceneObject.h"
#include "net/Client.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Session.h"
#include "support/EngineTest.h"

/// Plays the game with a server in process. Time passes in steps that the test chooses; what the
/// server does is waited for, for a minute at most.
class ConnectionTest : public EngineTest {
 protected:
  using State = WebSocket::State;

  ConnectionTest() { Start(); }
  ~ConnectionTest() override { ResetProcess(); }  // before `end` ends

  void Start() {
    Folders::persistentData = Folders::temporaryCache = folder;
    SceneObject& game = SceneObject::New("game");
    game.Add<GameServer4X>();
    game.Add<ServerTime>();
    connection = GameServer4X::Connection();
    connection->_onSocketOpen += {kNoOwner, [this] { LogIn(); }};
    connection->_onUnrecoverableDisconnect +=
        {kNoOwner, [this](Server::CloseReason reason) { end = std::to_string(int(reason)); }};
  }
  /// The server takes the login when it acknowledges the request.
  void LogIn() {
    GameServer4X::Send(Server::AuthRequest(),
                       {kNoOwner,
                        [this](int, int status) {
                          if (IsHandled(status)) connection->LoginComplete = true;
                        }},
                       GameServer4X::Login::NotNeeded);
  }
  void Connect(const PacketPeer& peer) {
    GameServer4X::Instance->Connect(peer.Url(), "");
    ASSERT_TRUE(WaitUntil([&] { return IsLoggedIn(); }));
  }
  bool IsLoggedIn() const { return StateNow() == State::Connected && connection->LoginComplete; }
  State StateNow() const { return connection->GetClient().ConnectionState(); }

  /// Runs frames of so many seconds until the condition holds. Time stands still while a connection
  /// is being made, and where the server is so slow that the client would lose patience.
  bool WaitUntil(const std::function<bool()>& condition, double seconds = 0.001) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    for (; !condition(); Frames(1, IsServerSlow() ? 0 : seconds)) {
      if (std::chrono::steady_clock::now() > end) return false;
      std::this_thread::sleep_for(std::chrono::microseconds(50));
    }
    return true;
  }

  bool IsServerSlow() const {
    const Client& client = connection->GetClient();
    return StateNow() == State::Connecting || client.LongestWaitingAck() > TimeSpan::FromSeconds(5);
  }

  /// The next things that the server hears.
  std::vector<std::string> Next(PacketPeer& peer, std::size_t count = 1) {
    std::vector<std::string> heard;
    EXPECT_TRUE(WaitUntil([&] {
      for (std::string& what : peer.Heard()) heard.push_back(std::move(what));
      return heard.size() >= count;
    }));
    return heard;
  }

  Handle<ServerConnection> connection;
  std::string end;  // the reason for which the connection has ended for good
};
