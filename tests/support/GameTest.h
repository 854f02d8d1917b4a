#pragma once

#include "diagnostics/native/StandIns.h"
#include "net/GameServer4X.h"
#include "protocol/ProtoHash.h"
#include "protocol/Session.h"
#include "support/TestServer.h"
#include "support/WidgetTest.h"
#include "world/LocalWorld.h"

/// Plays the game: the client's services run, the player is logged in to the local world, and the
/// test says what the server sends.
///
///   server.Push(Server::UpdateResources{.resources = {Wood(20)}});
///   EXPECT_EQ(The<Text>("wood").text, "20");
///   Tap("build");
///   EXPECT_EQ(server.Next<Server::RequestBuildBase>().baseId, "7");
class GameTest : public WidgetTest {
 protected:
  using Login = GameServer4X::Login;

  GameTest() {
    Folders::content = CONTENT_FOLDER;
    Folders::persistentData = Folders::temporaryCache = folder;
    StandIns::Provide();
    EXPECT_EQ(Load("services"), "");
    EXPECT_EQ(Load("states"), "");
    GameServer4X::Connection()->_onSocketOpen += {kNoOwner, [this] { LogIn(); }};
    GameServer4X::_onAuthorised += {kNoOwner, [this](const auto&) { AskForState(); }};
    GameServer4X::_onInitialDataRequestResponse +=
        {kNoOwner, [this](const auto&) { hasState = true; }};
    GameServer4X::Instance->Connect(world.game.Url(), "Local world");
    EXPECT_TRUE(TestServer::WaitUntil(
        [this] { return hasState && GameServer4X::Connection()->LoginComplete; }));
  }
  ~GameTest() override { ResetProcess(); }  // before the world ends

  void LogIn() {
    GameServer4X::Send(Server::AuthRequest{.AccessToken = world.authentication.NewAccessToken(),
                                           .ProtoHash = std::string(Server::ProtoHash)},
                       {}, Login::NotNeeded);
  }
  void AskForState() {
    AckHandler complete{kNoOwner, [](int, int status) {
                          GameServer4X::Connection()->LoginComplete = IsHandled(status);
                        }};
    GameServer4X::Send(Server::RequestInitialData(), complete, Login::NotNeeded);
  }

  bool hasState = false;  // all that the server tells after the login
  LocalWorld world{{.content = CONTENT_FOLDER, .isSecure = false}};
  TestServer server{world.game};
};
