#pragma once

#include <map>
#include <memory>
#include <optional>

#include "engine/values/Handle.h"
#include "net/AckHandler.h"
#include "net/ClientLogger.h"
#include "net/websocket/WebSocket.h"
#include "protocol/DispatchTable.h"
#include "protocol/Packet.h"

/// Exchanges messages with one server at a time: numbers those that go out and hears what became of
/// them, brings those that come in to their handlers and tells the server.
///
/// A packet holds the id of its message's type, a word with the message's number above one bit that
/// asks for an acknowledgement, and the body. The acknowledgement is a packet of type 0 with that
/// number and a status.
class Client : public Trackable {
 public:
  explicit Client(DispatchTable handlers) : handlers_(std::move(handlers)) {}

  /// The server to connect to from now on, with a log of its own.
  void SetServer(const std::string& url, const std::string& logFile);
  /// In place of the connection that there may be. Throws std::invalid_argument where the server's
  /// address is not that of a WebSocket.
  void Connect();
  void Close();

  /// Empty while there is no server.
  const std::string& Url() const { return url_; }
  WebSocket::State ConnectionState() const;
  /// Or about to be.
  bool IsConnected() const;

  /// Only while connected. Asks for an acknowledgement even if nobody wants to hear of it: by those
  /// that fail to come, a dead connection is known.
  void SendPacket(Packet packet, AckHandler acknowledged);

  /// Handles what has arrived; once a frame.
  void DispatchPump();

  Event<> OnOpen;
  /// Once for every connection that did not open or has ended by itself.
  Event<int, const std::string&> OnClose;
  Event<const WebSocketException&> OnError;

  /// Tells every waiting handler that no acknowledgement will come, in the order of the messages.
  void FlushPendingAcks();
  int NoofPendingAcks() const { return int(pending_.size()); }
  /// 0 when none is pending. Where the server is still sending, it counts from what came last: a
  /// slow line brings the acknowledgement after all that. Not for ever, since a server may forget
  /// one and go on. A ping counts like a message: by it a dead line is known while the player does
  /// nothing.
  TimeSpan LongestWaitingAck() const;
  /// Of a round trip, in milliseconds; 0 while it is not known.
  int Latency() const { return int(latency_); }
  /// How many connections have opened, by which a late answer knows whether its own still stands.
  int Openings() const { return openings_; }
  int TotalBytesSent() const { return totalBytesSent_; }
  int TotalBytesReceived() const { return totalBytesReceived_; }

 private:
  struct PendingAck {
    AckHandler handler;
    double sentAt;
  };

  using Socket = std::shared_ptr<WebSocket>;

  void LeaveSocket();
  void Opened();
  void Failed(const WebSocketException& error);
  void Receive(WebSocket& from, std::string_view packet);
  void Dispatch(WebSocket& from, std::int32_t packetId, std::int32_t word, std::string_view packet);
  void Acknowledged(std::int32_t messageId, std::int32_t status);
  void SendPing();
  void ReceivePong(std::string_view payload);

  const DispatchTable handlers_;
  std::string url_;
  Socket socket_;
  std::vector<Socket> left_;  // for newer ones; what they have brought is still handled
  ClientLogger log_;

  std::int32_t messageId_ = 0;
  std::map<std::int32_t, PendingAck> pending_;
  double heardAt_ = 0;  // both by the frame's real clock
  double nextPing_ = 0;
  std::int64_t lastPong_ = 0;         // when the ping of the newest pong left
  std::optional<double> unanswered_;  // when the first ping after it left
  std::int64_t latency_ = 0;
  int openings_ = 0;
  int totalBytesSent_ = 0, totalBytesReceived_ = 0;
};
