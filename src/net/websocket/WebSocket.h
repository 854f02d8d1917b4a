#pragma once

#include <chrono>
#include <deque>
#include <memory>
#include <string>

#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "net/websocket/Frame.h"
#include "net/websocket/WebSocketException.h"
#include "net/websocket/WebSocketUrl.h"
#include "protocol/ByteBuffer.h"

struct SocketEvent;
class WebSocketLink;

/// A WebSocket client for the frame's thread. Its operations start something and return; Update
/// raises the events that tell what came of it.
///
/// A connection that opened ends with OnClose, or with OnError alone when it fails after Close was
/// called. One that does not open ends with OnError.
class WebSocket : public Trackable {
 public:
  enum class State { Connecting, Connected, Closing, Closed };
  enum class AddressType { IPv4, IPv6 };
  /// Hears in a later Update whether the frame was written.
  using Completion = Callback<void(bool written)>;

  /// Throws std::invalid_argument for what is not the address of a WebSocket.
  WebSocket(const std::string& url, std::string protocol);
  ~WebSocket();

  /// Only while the socket is closed; throws std::logic_error otherwise. IPv4 falls back to IPv6
  /// where the network carries nothing else.
  void Connect(AddressType addressType);
  void Close(int code, const std::string& reason);
  State ConnectionState() const { return state_; }

  /// Each sends one frame, and nothing unless the socket is connected.
  void Send(ByteBuffer message, Completion done = {}) {
    Write(Opcode::Binary, std::move(message), std::move(done));
  }
  void SendText(std::string_view text, Completion done = {}) {
    Write(Opcode::Text, ByteBuffer(text), std::move(done));
  }
  void SendPing(std::string_view payload, Completion done = {}) {
    Write(Opcode::Ping, ByteBuffer(payload), std::move(done));
  }
  void SendPong(std::string_view payload, Completion done = {}) {
    Write(Opcode::Pong, ByteBuffer(payload), std::move(done));
  }

  /// Raises the events of what has happened since the last call.
  void Update();

  Event<> OnOpen;
  Event<int, const std::string&> OnClose;  // code and reason
  Event<const WebSocketException&> OnError;
  Event<> OnPart;                // of a message that is not complete yet
  Event<ByteBuffer&> OnMessage;  // binary; a listener may take the bytes
  Event<std::string_view> OnTextMessage, OnPing, OnPong;

  /// How long a connection may take to open, and the server to answer a close.
  static Global<std::chrono::milliseconds> ConnectTimeout, CloseTimeout;

 private:
  void Write(Opcode opcode, ByteBuffer payload, Completion done);
  void Raise(SocketEvent& event);
  void RaiseError(const WebSocketException& error);
  void End();

  const WebSocketUrl url_;
  const std::string protocol_;
  State state_ = State::Closed;
  std::shared_ptr<WebSocketLink> link_;  // none when closed
  std::deque<Completion> unwritten_;     // of the frames on their way
  std::deque<Completion> refused_;       // to be told in the next Update
};
