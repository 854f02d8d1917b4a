#pragma once

#include "diagnostics/native/StandIns.h"
#include "net/GameServer4X.h"
#include "protocol/ProtoHash.h"
#include "protocol/Session.h"
#include "support/ContentFolder.h"
#include "support/TestServer.h"
#include "support/WidgetTest.h"
#include "world/LocalWorld.h"

/// Plays the game: the client's services run, the player is logged in to the local world, and the
/// test says what the server sends.
///
///   server.Push(Server::UpdateResources{.resources = {Wood(20)}});
///   EXPECT_EQ(*The<Text>("wood").text, "20");
///   Tap("build");
///   EXPECT_EQ(server.Next<Server::RequestBuildBase>().baseId, "7");
class GameTest : public WidgetTest {
 protected:
  using Login = GameServer4X::Login;

  GameTest();
  ~GameTest() override;

  /// Lets time pass until the client has done something, however long this machine takes for it.
  bool Until(const std::function<bool()>& condition);

  bool hasState = false;  // all that the server tells after the login
  LocalWorld world{{.content = ContentFolder(), .isSecure = false}};
  TestServer server{world.game};
};
