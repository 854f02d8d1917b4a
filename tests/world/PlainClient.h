#pragma once

#include <memory>

#include "protocol/Packet.h"
#include "world/WebSocketServer.h"

/// A client of other people's making, for one connection to a server with this certificate. Every
/// operation waits until it is done.
class PlainClient {
 public:
  /// To "https://localhost:1234" or "wss://...".
  PlainClient(const std::string& url, const Certificate& certificate);
  PlainClient(PlainClient&&);
  PlainClient& operator=(PlainClient&&);
  ~PlainClient();

  HttpAnswer Ask(const HttpRequest& request);
  /// Sends any bytes over the connection, and says how many come back before it ends.
  std::size_t Shout(const std::string& bytes);

  /// Makes it a WebSocket.
  void Upgrade();
  void Send(const std::string& message);
  void Send(Packet packet, int messageId);
  /// The next message: "ack 5: 0" for an acknowledgement, "Toast" for a packet with `body`. "close
  /// 4002" once the server has closed the connection, and "cut after 3" bytes of a message.
  std::string Next();
  std::string body;

 private:
  struct Connection;
  std::unique_ptr<Connection> connection_;
};
