/*
 * Builds the header of an outgoing frame in place and masks payloads. Masking twice with one key
 * restores the bytes, so the same function serves both directions.
 */
#include "net/websocket/Frame.h"

#include <cstring>

#include "engine/values/EnumInfo.h"

ENUM_MEMBERS(Opcode, Continuation, Text, Binary, Close, Ping, Pong)

FrameHeader::FrameHeader(Opcode opcode, std::uint64_t payloadLength, std::uint32_t maskKey) {
  constexpr unsigned kFinal = 0x80, kMasked = 0x80;
  bytes_[0] = char(kFinal | unsigned(opcode));
  // Lengths up to 125 fit the second byte; 126 and 127 there announce 2 or 8 further bytes. A
  // payload of 300 gives 0xFE, 0x01, 0x2C and, with the key, a header of 8 bytes.
  if (payloadLength <= 125) {
    bytes_[1] = char(kMasked | payloadLength);
  } else if (payloadLength <= 0xFFFF) {
    bytes_[1] = char(kMasked | 126);
    WriteBigEndian(bytes_ + 2, std::uint16_t(payloadLength));
    size_ += 2;
  } else {
    bytes_[1] = char(kMasked | 127);
    WriteBigEndian(bytes_ + 2, payloadLength);
    size_ += 8;
  }
  std::memcpy(bytes_ + size_, &maskKey, sizeof maskKey);
  size_ += sizeof maskKey;
}

void ApplyMask(char* payload, std::size_t length, std::uint32_t key) {
  std::uint64_t twice = std::uint64_t(key) << 32 | key;
  for (; length >= sizeof twice; payload += sizeof twice, length -= sizeof twice) {
    std::uint64_t block;
    std::memcpy(&block, payload, sizeof block);
    block ^= twice;
    std::memcpy(payload, &block, sizeof block);
  }
  // The blocks took whole rounds of the 4-byte key, so the last bytes, fewer than 8, start again
  // at its first byte.
  char rest[sizeof twice];
  std::memcpy(rest, &twice, sizeof rest);
  for (std::size_t i = 0; i < length; ++i) payload[i] ^= rest[i];
}
