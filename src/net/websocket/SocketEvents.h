#pragma once

#include <mutex>
#include <vector>

#include "protocol/ByteBuffer.h"

/// Something that happened on a socket, for the frame to hear of.
struct SocketEvent {
  /// The kinds of message have their opcodes' numbers.
  enum Kind { Open, Text = 1, Binary = 2, Ping = 9, Pong = 10, Part, Written, Error, Close } kind;
  int code = 0;        // the close code, or the kind of error
  ByteBuffer payload;  // the message, the reason of a close, or the cause of an error
};

/// Hands what happens on the socket thread over to the frame.
class SocketEvents {
 public:
  /// False when so much waits that the reader must pause until the frame has taken it.
  bool Push(SocketEvent event);

  /// Replaces the content of `taken`. True when the reader has paused.
  bool Take(std::vector<SocketEvent>& taken);

 private:
  static constexpr std::size_t kMostWaiting = 64 << 20;

  std::mutex mutex_;
  std::vector<SocketEvent> events_;
  std::size_t waiting_ = 0;  // bytes
};
