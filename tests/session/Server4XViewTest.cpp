/*
 * Puts a Server4XView into a scene and compares its fields with the state of the connection. The
 * tests change that state through the connection, the reported menu page or the local server, let
 * frames pass and read the fields again. Except where Refresh is called, the view has to notice
 * the change by itself.
 */
#include "session/Server4XView.h"

#include "diagnostics/GameFacts.h"
#include "enums/GuiPageIdentifier.h"
#include "net/Client.h"
#include "protocol/StringTable.h"
#include "support/GameTest.h"

namespace {

class Server4XViewTest : public GameTest {};

TEST_F(Server4XViewTest, ShowsTheConnection) {
  Server4XView& view = SceneObject::New("view").Add<Server4XView>();
  EXPECT_EQ(*view.Name + " " + *view.URL, "Local world " + world.game.Url());
  EXPECT_EQ(*view.ConnectionState, "Connected");
  EXPECT_GT(*view.BytesSent, 8);
  GameServer4X::Connection()->LoginComplete = false;
  Frames(1, 0.25);
  EXPECT_EQ(*view.ConnectionState, "Login");

  view.connectionType = ServerConnection::ConnectionType::Chat;
  view.Refresh();
  EXPECT_EQ(*view.Name, "Chat");
  EXPECT_EQ(*view.BytesSent, 0);
}

TEST_F(Server4XViewTest, WarnsWhereThePageDoesNot) {
  Server4XView& view = SceneObject::New("view").Add<Server4XView>();
  GuiPageIdentifier page = GuiPageIdentifier::s_menu_loading_page;
  // The callback captures page by reference, so the assignment below changes what is reported.
  GameFacts::OpenMenuPage = {kNoOwner, [&] { return page; }};
  world.game.Hold<Server::LogoutRequest>();
  GameServer4X::Send(Server::LogoutRequest());
  Frames(3, 5);
  EXPECT_EQ(*view.NoofPendingAcks, 1);
  EXPECT_FALSE(*view.WarningDetected);
  page = GuiPageIdentifier::s_menu_city_map;
  Frames(1, 1);
  EXPECT_TRUE(*view.WarningDetected);
  EXPECT_EQ(*view.WarningMessage, "Waiting for the server...");

  // A server's texts may lack those that nobody needs.
  world.game.Release();
  EXPECT_TRUE(TestServer::WaitUntil(
      [] { return GameServer4X::Connection()->GetClient().NoofPendingAcks() == 0; }));
  server.Push(Server::StringTable{.hash = "new"});
  // The new table brings no texts; with the log emptied first, a complaint about a missing one
  // would show below.
  logged.clear();
  Frames(1, 0.25);
  EXPECT_FALSE(*view.WarningDetected);
  EXPECT_EQ(*view.WarningMessage, "");
  EXPECT_EQ(logged, std::vector<std::string>());
}

}  // namespace
