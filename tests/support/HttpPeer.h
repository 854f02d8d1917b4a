#pragma once

#include "world/WebSocketServer.h"

/// A web server for one test, on a loopback port that the system chose.
class HttpPeer {
 public:
  using Request = HttpRequest;
  using Answer = HttpAnswer;

  explicit HttpPeer(std::function<Answer(const Request&)> answer)
      : server_({.answer = std::move(answer)}) {}

  std::string Address() const { return server_.HttpUrl(); }

 private:
  WebSocketServer server_;
};
