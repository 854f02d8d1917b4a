#pragma once

#include <cstdint>
#include <string>

/// Where a WebSocket connects to.
struct WebSocketUrl {
  /// Takes "ws" and "wss" addresses without a query. Throws std::invalid_argument for all others.
  static WebSocketUrl Parse(const std::string& text);

  /// The host without the brackets around an IPv6 address.
  std::string HostName() const;

  bool isSecure = false;
  std::string host;
  std::uint16_t port = 0;
  std::string path;  // percent-encoded, as in the address
};

/// Makes one of a server's address as lists have it: in any case, without a scheme or with that of
/// web pages.
std::string MakeWebSocketUri(std::string_view address);
