#pragma once

namespace asio {
class io_context;
}

/// The one thread on which all sockets work. The first use starts it.
class SocketThread {
 public:
  static asio::io_context& Context();
  /// What went wrong there and belongs to no connection. For the frame's thread.
  static void LogErrors();
};
