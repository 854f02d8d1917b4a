/*
 * Writes the eight-byte packet header in the machine's own byte order, and later its message word.
 */
#include "protocol/Packet.h"

#include <cstring>

void Packet::WriteHeader(std::int32_t packetId, std::int32_t messageWord) {
  const std::int32_t header[] = {packetId, messageWord};
  bytes.Append({reinterpret_cast<const char*>(header), sizeof header});
}

// The word follows the four bytes of the packet id, so the header must already be written.
void Packet::SetMessageWord(std::int32_t word) { std::memcpy(bytes.data() + 4, &word, 4); }
