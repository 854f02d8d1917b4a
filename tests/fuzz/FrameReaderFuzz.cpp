// However the bytes of a peer are cut, the same messages come out, or the same refusal.
#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <string>

#include "net/websocket/FrameReader.h"
#include "net/websocket/WebSocketException.h"

namespace {

/// All that is read, as one text. Each part has `step` bytes, or as many as there is room for.
std::string ReadAll(std::string_view bytes, std::size_t step) {
  FrameReader reader;
  std::string all;
  try {
    while (true) {
      while (auto message = reader.Next()) {
        all += std::to_string(int(message->opcode)) + " " +
               std::to_string(message->payload.size()) + " " +
               std::string(std::string_view(message->payload)) + "\n";
      }
      if (bytes.empty()) return all + (reader.IsBetweenMessages() ? "end" : "broken off");
      std::span<char> room = reader.Room();
      std::size_t count = std::min({step, room.size(), bytes.size()});
      if (count == 0) std::abort();
      std::memcpy(room.data(), bytes.data(), count);
      reader.Received(count);
      bytes.remove_prefix(count);
    }
  } catch (const WebSocketException& error) {
    return all + error.what();
  }
}

}  // namespace

/// The first two bytes say how the rest is cut.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  if (size < 2) return 0;
  std::string_view bytes(reinterpret_cast<const char*>(data) + 2, size - 2);
  std::size_t step = 1 + data[0] + 256 * data[1];
  if (ReadAll(bytes, step) != ReadAll(bytes, bytes.size())) std::abort();
  return 0;
}
