#pragma once

#include "net/GameServer4X.h"

/// What waits to be sent to the game server, for tests that have none.
class Outbox {
 public:
  using Login = ServerConnection::Login;

  /// Of the messages that wait for the login, unless told otherwise.
  static std::size_t Size(Login login = Login::Needed) { return Queue(login).size(); }

  /// Takes out the first message and answers it with a status. Returns its name.
  static std::string Acknowledge(int status, Login login = Login::Needed) {
    ServerConnection::SendQueueEntry message = std::move(Queue(login).front());
    Queue(login).pop_front();
    message.acknowledged(1, status);
    return std::string(message.packet.name);
  }

 private:
  static ServerConnection::SendQueue& Queue(Login login) {
    ServerConnection& connection = *GameServer4X::Connection();
    return login == Login::Needed ? connection.sendQueue_ : connection.loginQueue_;
  }
};
