/*
 * Shows the state, the traffic and the warnings of one connection, either to the game server or to
 * the chat. While the view is enabled, a task refreshes it every quarter of a second, and the
 * listener on the server's name does so in between. Refresh looks the connection up anew each time
 * and keeps no hold on it, so one that is replaced or gone is noticed at the next turn.
 */
#include "session/Server4XView.h"

#include "diagnostics/GameFacts.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/chat/ChatState.h"
#include "net/Client.h"
#include "net/GameServer4X.h"
#include "texts/StringTable.h"

MEMBERS(Server4XView, connectionType, Name, URL, ConnectionState, Connecting, Reconnecting,
        BytesSent, BytesReceived, LatencyMS, NoofPendingAcks, SendQueueSize, LongestWaitingAck,
        WarningDetected, WarningMessage, Refresh)

void Server4XView::OnEnable() {
  Listen(GameServer4X::ServerName, &Server4XView::Refresh);
  StartTask(RefreshRegularly());
}

// The refreshing loop has no end of its own. If it were not stopped here, each enabling would add
// another.
void Server4XView::OnDisable() { StopAllTasks(); }

Task Server4XView::RefreshRegularly() {
  while (true) {
    co_await Seconds(0.25);
    Refresh();
  }
}

void Server4XView::Refresh() {
  // Every type other than Game is treated as the chat.
  bool isGame = connectionType == ServerConnection::ConnectionType::Game;
  Name = isGame ? *GameServer4X::ServerName : "Chat";
  URL = (isGame ? GameFacts::GameServer() : GameFacts::ChatServer()).value_or("");
  Handle<ServerConnection> connection =
      isGame ? GameServer4X::Connection() : ChatState::Connection();
  if (!connection) return ShowNoConnection();
  ShowTraffic(*connection);
  ShowWarning(*connection);
}

void Server4XView::ShowNoConnection() {
  for (Bindable<int>* figure : {&BytesSent, &BytesReceived, &LatencyMS, &NoofPendingAcks}) {
    *figure = 0;
  }
  for (Bindable<bool>* state : {&Connecting, &Reconnecting, &WarningDetected}) *state = false;
  LongestWaitingAck = TimeSpan();
  WarningMessage = "";
}

void Server4XView::ShowTraffic(const ServerConnection& connection) {
  const Client& client = connection.GetClient();
  WebSocket::State state = client.ConnectionState();
  // The socket is connected before the login is through, and this stretch is shown as Login
  // instead of the socket's own state.
  bool isInLogin = state == WebSocket::State::Connected && !connection.LoginComplete;
  ConnectionState = isInLogin ? "Login" : EnumName(state);
  // True in every state but Closed, so also once the connection stands.
  Connecting = state != WebSocket::State::Closed;
  Reconnecting = connection.Reconnecting();
  BytesSent = client.TotalBytesSent();
  BytesReceived = client.TotalBytesReceived();
  LatencyMS = client.Latency();
  NoofPendingAcks = client.NoofPendingAcks();
  LongestWaitingAck = client.LongestWaitingAck();
  SendQueueSize = connection.SendQueueSize();
}

void Server4XView::ShowWarning(const ServerConnection& connection) {
  GuiPageIdentifier page = GameFacts::OpenMenuPage();
  // On these three pages no warning is raised, whatever its level.
  bool pageTells = page == GuiPageIdentifier::s_menu_loading_page ||
                   page == GuiPageIdentifier::s_menu_landing_page ||
                   page == GuiPageIdentifier::s_menu_login_page;
  ServerConnection::Warning warning = connection.HighestWarning();
  WarningDetected = warning.level > 0 && !pageTells;
  // The flag is lowered by now. The text stays as it was until a refresh finds another page open.
  if (pageTells) return;
  WarningMessage = WarningDetected
                       ? StringTable::GetString(ServerConnection::WarningMessage(warning.type))
                       : std::string();
}
