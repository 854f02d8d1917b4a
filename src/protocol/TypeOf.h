/*
 * Gives each message type one constant descriptor: its reader returns a finished message with the
 * type erased, and its writer casts that pointer back, so both must serve the same Message.
 */
#pragma once

#include "protocol/Body.h"
#include "protocol/PacketType.h"

// For the generated code, which instantiates it for every message.
template <class Message>
const PacketType& TypeOf() {
  static constexpr PacketType type{
      .id = Message::PacketId,
      .name = Message::PacketName,
      .read = [](std::string_view body) -> std::shared_ptr<const void> {
        const auto message = std::make_shared<Message>();
        ReadBody(body, *message);
        return message;
      },
      .write = [](const void* message,
                  ByteBuffer& out) { WriteBody(*static_cast<const Message*>(message), out); },
  };
  return type;
}
