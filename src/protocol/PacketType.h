#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

class ByteBuffer;

/// What a packet id stands for.
struct PacketType {
  std::int32_t id;
  std::string_view name;  // of the message, for logs
  std::shared_ptr<const void> (*read)(std::string_view body);
  void (*write)(const void* message, ByteBuffer& out);
};

/// The type of one message, which may be merely declared: the generated code holds them all.
template <class Message>
const PacketType& TypeOf();

using PacketTypes = std::span<const PacketType& (*const)()>;
