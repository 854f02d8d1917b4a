/*
 * Follows the figures that the connection view shows from closed through login to connected, then
 * its warning and another type of connection. The peer does not acknowledge, so the test itself
 * decides when the login is complete, and the login's request remains pending.
 */
#include "session/Server4XView.h"

#include "ConnectionTest.h"
#include "diagnostics/GameFacts.h"
#include "enums/GuiPageIdentifier.h"
#include "texts/Language.h"
#include "texts/StringTable.h"

namespace {

class Server4XViewTest : public ConnectionTest {};

TEST_F(Server4XViewTest, ShowsTheConnection) {
  Folders::content = CONTENT_FOLDER;
  SceneObject& texts = SceneObject::New("texts");
  texts.Add<Language>();
  texts.Add<StringTable>();
  PacketPeer peer;
  peer.acknowledges = false;
  Server4XView& view = SceneObject::New("view").Add<Server4XView>();
  EXPECT_EQ(*view.ConnectionState, "Closed");
  GameServer4X::Instance->Connect(peer.Url(), "Veshmoor");
  EXPECT_EQ(*view.Name + " " + *view.URL, "Veshmoor " + peer.Url());
  EXPECT_TRUE(WaitUntil([&] { return *view.NoofPendingAcks == 1; }));
  EXPECT_EQ(*view.ConnectionState, "Login");
  // The two header words alone take 8 bytes, so more than that means a body went too.
  EXPECT_GT(*view.BytesSent, 8);
  connection->LoginComplete = true;
  Frames(1, 0.25);
  EXPECT_EQ(*view.ConnectionState, "Connected");

  GuiPageIdentifier page = GuiPageIdentifier::s_menu_loading_page;
  GameFacts::OpenMenuPage = {kNoOwner, [&] { return page; }};
  // Ten seconds without an answer bring no warning on the loading page; on the city map one more
  // second shows it.
  Frames(2, 5);
  EXPECT_FALSE(*view.WarningDetected);
  page = GuiPageIdentifier::s_menu_city_map;
  Frames(1, 1);
  EXPECT_TRUE(*view.WarningDetected);
  EXPECT_EQ(*view.WarningMessage, "Waiting for the server...");

  view.connectionType = ServerConnection::ConnectionType::Chat;
  view.Refresh();
  EXPECT_EQ(*view.Name, "Chat");
  // The figures are those of the chosen type: nothing has been sent for the chat.
  EXPECT_EQ(*view.BytesSent, 0);
  EXPECT_FALSE(*view.WarningDetected);
}

}  // namespace
