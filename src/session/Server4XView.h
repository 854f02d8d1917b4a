#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "net/ServerConnection.h"

/// How the connection to the game server or the chat server does, for the widgets of its scene.
class Server4XView : public Component {
 public:
  ServerConnection::ConnectionType connectionType = ServerConnection::ConnectionType::Game;

  Bindable<std::string> Name, URL;
  /// "Login" until the player is logged in on an open connection, otherwise the socket's state.
  Bindable<std::string> ConnectionState;
  Bindable<bool> Connecting, Reconnecting;
  Bindable<int> BytesSent, BytesReceived, LatencyMS, NoofPendingAcks, SendQueueSize;
  Bindable<TimeSpan> LongestWaitingAck;

  /// Something that the player should know of, where the page that is open doesn't tell it already.
  Bindable<bool> WarningDetected;
  Bindable<std::string> WarningMessage;

  void Refresh();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Task RefreshRegularly();
  void ShowNoConnection();
  void ShowTraffic(const ServerConnection& connection);
  void ShowWarning(const ServerConnection& connection);
};
