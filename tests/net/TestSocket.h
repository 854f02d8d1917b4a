#pragma once

#include <deque>
#include <functional>
#include <string>

#include "net/websocket/WebSocket.h"

/// A WebSocket that keeps what it tells as texts: "open", "binary ...", "text ...", "ping ...",
/// "pong ...", "error BadFrame", "close 1000 reason".
class TestSocket : public WebSocket {
 public:
  explicit TestSocket(const std::string& url);

  /// What is told next, or "nothing" when ten seconds pass without.
  std::string Next();

  /// All that is told until the socket is closed, in one text.
  std::string RestOfConnection();

  /// Runs the socket's frames until the condition holds; false when ten seconds pass without.
  bool WaitUntil(const std::function<bool()>& condition);

  std::deque<std::string> told;
};
