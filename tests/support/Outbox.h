#pragma once

#include "net/GameServer4X.h"

/// What waits to be sent to the game server, for tests that have none.
class Outbox {
 public:
  static std::size_t Size() { return Queue().size(); }

  /// Takes out the first message that waits for the login, and answers it with a status. Returns
  /// its name.
  static std::string Acknowledge(int status) {
    ServerConnection::SendQueueEntry message = std::move(Queue().front());
    Queue().pop_front();
    message.acknowledged(1, status);
    return std::string(message.packet.name);
  }

 private:
  static ServerConnection::SendQueue& Queue() { return GameServer4X::Connection()->sendQueue_; }
};
