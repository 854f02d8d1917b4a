#pragma once

#include <cstdint>
#include <string_view>

#include "protocol/Body.h"

/// A message on its way to a server: what every send operation takes. It holds the whole packet, so
/// that nothing is copied later; only the message word is left to the connection.
///
///   GameServer4X::Send(Server::AttackMoveSquad{.squadId = squad.id, .destination = tile});
class Packet {
 public:
  template <class Message>
  requires requires { Message::PacketId; }
  Packet(const Message& message) : name(Message::PacketName) {
    WriteHeader(Message::PacketId, 0);
    WriteBody(message, bytes);
  }

  /// The message's number and whether an acknowledgement is wanted.
  void SetMessageWord(std::int32_t word);

  std::string_view name;  // of the message, for logs
  ByteBuffer bytes;       // packet id, message word, body

 private:
  void WriteHeader(std::int32_t packetId, std::int32_t messageWord);
};
