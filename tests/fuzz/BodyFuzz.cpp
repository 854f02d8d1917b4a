// Whatever a server sends, the body is refused or comes out again as it went in.
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <string_view>

#include "protocol/ByteBuffer.h"
#include "protocol/Messages.h"
#include "protocol/ProtocolError.h"

/// The packet id of the first four bytes says what the rest is read as.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  std::int32_t id;
  if (size < sizeof id) return 0;
  std::memcpy(&id, data, sizeof id);
  const std::string_view body(reinterpret_cast<const char*>(data) + sizeof id, size - sizeof id);
  for (const PacketTypes packets : {Server::packets, Chat::packets}) {
    for (const auto type : packets) {
      if (type().id != id) continue;
      ByteBuffer once, twice;
      try {
        type().write(type().read(body).get(), once);
      } catch (const ProtocolError&) {
        return 0;
      }
      type().write(type().read(once).get(), twice);
      if (std::string_view(once) != std::string_view(twice)) std::abort();
    }
  }
  return 0;
}
