#pragma once

namespace asio {
class io_context;
}

/// The one thread on which all sockets work. The first use starts it.
class SocketThread {
 public:
  static asio::io_context& Context();
};
