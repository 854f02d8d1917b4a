#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "world/Certificate.h"

/// One client's connection to a WebSocketServer. Any thread may use it while the server lives, also
/// when the connection has ended.
class WebSocketSession {
 public:
  virtual ~WebSocketSession() = default;

  virtual void Send(std::string message) = 0;
  virtual void SendText(std::string message) = 0;
  virtual void Ping(std::string payload) = 0;
  virtual void Close(int code, std::string reason) = 0;
  /// Ends the connection without a word.
  virtual void Cut() = 0;
  /// The same in the middle of this message.
  virtual void CutWithin(std::string message) = 0;
};

/// What a web browser would ask for.
struct HttpRequest {
  std::string method, target, body;
  std::map<std::string, std::string> headers;
};
struct HttpAnswer {
  int status = 200;
  std::string body = {};
  std::map<std::string, std::string> headers = {};
  bool silent = false;  // never answers
  bool cut = false;     // ends the connection halfway
};

/// Serves WebSockets on the loopback address, and pages to those who ask for no WebSocket. It runs
/// on a thread of its own and calls the listeners there.
class WebSocketServer {
 public:
  using Session = std::shared_ptr<WebSocketSession>;

  struct Settings {
    std::function<void(const Session&)> opened;
    std::function<void(const Session&, std::string message, bool isText)> received;
    std::function<void(const Session&, int code, std::string reason)> closed;

    std::function<HttpAnswer(const HttpRequest&)> answer;

    std::string protocol = "chat";
    std::optional<Certificate> certificate;  // for TLS
    std::uint16_t port = 0;                  // 0 takes a free one
    std::size_t frameSize = 0;               // splits longer messages; 0 never does
  };

  explicit WebSocketServer(Settings settings);
  ~WebSocketServer();

  /// "ws://localhost:1234", or "wss".
  std::string Url() const;
  /// "http://localhost:1234", or "https".
  std::string HttpUrl() const;

  /// Calls it on the server's thread when that time has passed; never once the server has ended.
  void After(std::chrono::milliseconds wait, std::function<void()> act);

 private:
  class Listener;
  std::unique_ptr<Listener> listener_;
};
