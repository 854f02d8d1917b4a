#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/frame/FrameLoop.h"
#include "world/PacketServer.h"

/// A server of the local world that works hand in hand with the client of the same test. While one
/// waits for the other, frames pass, but no time.
class TestServer {
 public:
  explicit TestServer(PacketServer& server) : server_(server) {}

  /// When it returns, all who listen in the client have heard the message.
  void Push(Packet message) {
    const std::string name(message.name);
    const int number = server_.Push(std::move(message));
    EXPECT_TRUE(WaitUntil([&] { return server_.StatusOf(number).has_value(); })) << name;
    EXPECT_EQ(server_.StatusOf(number), 0) << name;
  }

  /// The next message of this kind that the client sends.
  template <class Message>
  Message Next() {
    std::shared_ptr<const Message> next;
    EXPECT_TRUE(WaitUntil([&] { return (next = server_.Take<Message>()) != nullptr; }));
    return next ? *next : Message();
  }

  /// False when the condition does not hold after a minute, which a busy machine may need.
  static bool WaitUntil(const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    for (; !condition(); FrameLoop::Step(0)) {
      if (std::chrono::steady_clock::now() > end) return false;
      std::this_thread::sleep_for(std::chrono::microseconds(50));
    }
    return true;
  }

 private:
  PacketServer& server_;
};
