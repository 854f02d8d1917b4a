#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <vector>

#include "net/websocket/Frame.h"
#include "net/websocket/SocketEvents.h"
#include "net/websocket/WebSocketUrl.h"

/// One connection of a WebSocket, from the look-up of its host to its last byte. It works on the
/// socket thread; these operations are for the frame's thread and return at once.
class WebSocketLink {
 public:
  struct Settings {
    WebSocketUrl url;
    std::string protocol;
    bool onlyIPv6 = false;
    std::string trustedRoots;  // a file, for secure connections
    std::chrono::milliseconds connectTimeout{}, closeTimeout{};
  };

  static std::shared_ptr<WebSocketLink> Open(const Settings& settings);
  virtual ~WebSocketLink() = default;

  /// Sends one frame, and tells with a Written event when it is on its way if that is wanted.
  virtual void Send(Opcode opcode, ByteBuffer payload, bool tellWhenWritten) = 0;
  virtual void Close(int code, const std::string& reason) = 0;
  /// Nobody listens any more: the line is cut, unless a close handshake is about to end it.
  virtual void Drop() = 0;

  /// What has happened since the last call. An Error or a Close is the last that a link tells.
  virtual void Take(std::vector<SocketEvent>& taken) = 0;
};
