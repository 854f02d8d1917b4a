#pragma once

#include <map>
#include <string>

#include "net/websocket/WebSocketException.h"

class SecureRandom;
struct WebSocketUrl;

/// The HTTP exchange by which a connection becomes a WebSocket.
class Handshake {
 public:
  Handshake(const WebSocketUrl& url, const std::string& protocol, SecureRandom& random);

  const std::string& Request() const { return request_; }

  /// Takes what has arrived of the server's answer out of `received`. True once the answer is
  /// complete and right; what stays in `received` then belongs to the first frames. Throws
  /// BadHTTPStatus, NotSupported or BadHTTPHeader.
  bool Read(std::string& received);

  /// What it means when the answer breaks off here.
  WebSocketException::ErrorType ErrorOfEnd() const;

 private:
  void ReadStatus(const std::string& line);
  void ReadHeader(const std::string& line);
  void CheckHeaders() const;

  std::string protocol_, request_, expectedKey_;
  std::map<std::string, std::string> headers_;  // by lower-case name
  bool hasStatus_ = false;
  std::size_t length_ = 0;  // of the lines read so far
};
