#pragma once

#include "protocol/Body.h"
#include "protocol/PacketType.h"

// For the generated code, which instantiates it for every message.
template <class Message>
const PacketType& TypeOf() {
  static constexpr PacketType type{
      Message::PacketId, Message::PacketName, [](std::string_view body) {
        return std::shared_ptr<const void>(std::make_shared<Message>(ReadBody<Message>(body)));
      }};
  return type;
}
