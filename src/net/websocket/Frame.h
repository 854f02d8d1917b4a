#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

/// What a WebSocket frame carries; from Close on, the kinds that control the connection.
enum class Opcode : std::uint8_t { Continuation = 0, Text = 1, Binary = 2, Close = 8, Ping, Pong };

inline constexpr std::size_t kLargestControlPayload = 125;

/// What goes before the payload of a frame that we send: each is a whole message, and masked.
class FrameHeader {
 public:
  FrameHeader(Opcode opcode, std::uint64_t payloadLength, std::uint32_t maskKey);

  operator std::string_view() const { return {bytes_, size_}; }

 private:
  char bytes_[14];
  std::size_t size_ = 2;
};

/// Masks or unmasks a payload.
void ApplyMask(char* payload, std::size_t length, std::uint32_t key);

/// Numbers stand in frames with their highest byte first.
template <class Number>
Number ReadBigEndian(const char* bytes) {
  Number number = 0;
  for (std::size_t i = 0; i < sizeof number; ++i) {
    number = Number(number << 8 | std::uint8_t(bytes[i]));
  }
  return number;
}
template <class Number>
void WriteBigEndian(char* bytes, Number number) {
  for (std::size_t i = sizeof number; i-- > 0; number = Number(number >> 8))
    bytes[i] = char(number);
}
