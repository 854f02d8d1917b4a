// However a server's answer is cut, the client makes the same of it. An "@" stands for the key that
// the server must return.
#include <algorithm>
#include <cstdint>
#include <cstdlib>

#include "net/RawPeer.h"
#include "net/websocket/Handshake.h"
#include "net/websocket/SecureRandom.h"
#include "net/websocket/WebSocketUrl.h"

namespace {

std::string RightKey(const Handshake& handshake) {
  std::string answer = RawPeer::AnswerTo(handshake.Request()), name = "Sec-WebSocket-Accept: ";
  std::size_t start = answer.find(name) + name.size();
  return answer.substr(start, answer.find('\r', start) - start);
}

std::string Read(Handshake handshake, std::string_view answer, std::size_t step) {
  std::string received;
  try {
    while (!answer.empty()) {
      received += answer.substr(0, step);
      answer.remove_prefix(std::min(step, answer.size()));
      if (handshake.Read(received)) return "open, then " + received + std::string(answer);
    }
    return WebSocketException(handshake.ErrorOfEnd()).what();
  } catch (const WebSocketException& error) {
    return error.what();
  }
}

}  // namespace

/// The first byte says how the rest is cut.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  if (size == 0) return 0;
  SecureRandom random;
  const Handshake handshake(WebSocketUrl::Parse("ws://host/"), "chat", random);
  std::string answer(reinterpret_cast<const char*>(data) + 1, size - 1);
  for (std::size_t place; (place = answer.find('@')) != std::string::npos;) {
    answer.replace(place, 1, RightKey(handshake));
  }
  if (Read(handshake, answer, 1 + data[0]) != Read(handshake, answer, answer.size())) std::abort();
  return 0;
}
