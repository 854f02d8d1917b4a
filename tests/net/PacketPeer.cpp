/*
 * Plays the server's end of the packet protocol for the tests. A packet starts with two 32-bit
 * words, its id and its message word, and the body follows. The server's thread runs Receive,
 * which replies first and then notes what it heard under the mutex; the test's thread collects the
 * notes with Heard.
 */
#include "PacketPeer.h"

#include <cstring>

#include "protocol/Messages.h"
#include "protocol/Session.h"
#include "protocol/Toasts.h"

namespace {

std::int32_t IntAt(std::string_view packet, std::size_t at) {
  std::int32_t number = 0;
  // Copies because the bytes need not be aligned for an integer. Four bytes must be there from
  // `at` on.
  std::memcpy(&number, packet.substr(at, 4).data(), 4);
  return number;
}

std::string Bytes(std::initializer_list<std::int32_t> numbers) {
  return {reinterpret_cast<const char*>(numbers.begin()), numbers.size() * 4};
}

std::string BytesOf(Packet packet, int messageId = 0) {
  // The number sits above the lowest bit, which asks for an acknowledgement: 5 becomes 11, and 0
  // stays 0 and asks for nothing.
  packet.SetMessageWord(messageId << 1 | (messageId != 0));
  return std::string(std::string_view(packet.bytes));
}

}  // namespace

PacketPeer::PacketPeer(std::optional<Certificate> certificate)
    : names_(Server::packets),
      server_({.opened =
                   [this](const Session& session) {
                     std::lock_guard lock(mutex_);
                     newest_ = session;
                     ++connections_;
                   },
               .received = [this](const Session& session, std::string packet,
                                  bool) { Receive(session, packet); },
               .closed = {},
               .certificate = std::move(certificate)}) {}

void PacketPeer::Receive(const Session& session, std::string_view packet) {
  std::int32_t id = IntAt(packet, 0), word = IntAt(packet, 4);
  std::string what(names_.NameOf(id));
  if (id == 0) what = "ack " + std::to_string(word >> 1) + ": " + std::to_string(IntAt(packet, 8));
  if (id == Server::SyncClocks::PacketId) {
    auto answer = ReadBody<Server::SyncClocks>(packet.substr(8));
    answer.serverTime = answer.clientTime + 10'000;
    session->Send(BytesOf(answer));
  }
  if (id == Server::ToastLogRequest::PacketId) {
    auto request = ReadBody<Server::ToastLogRequest>(packet.substr(8));
    what += " " + std::to_string(request.start);
    session->Send(BytesOf(Server::ToastLogResult{.start = request.start}, /*messageId=*/7));
  }
  // Id 0 is itself an acknowledgement and gets none, or the two sides would go on for ever.
  // Clearing the lowest bit turns 11 into 10: number 5, with nothing asked in return.
  if (id && acknowledges) session->Send(Bytes({0, word & ~1, 0}));
  std::lock_guard lock(mutex_);
  heard_.push_back(std::move(what));
}

std::vector<std::string> PacketPeer::Heard() {
  std::lock_guard lock(mutex_);
  return std::exchange(heard_, {});
}

void PacketPeer::Send(Packet packet, int messageId) {
  SendRaw(BytesOf(std::move(packet), messageId));
}

std::promise<void> PacketPeer::FallSilent() {
  std::promise<void> begins, end;
  // Blocks the server's own thread, so it neither reads nor answers meanwhile. Destroying the
  // promise ends the wait as well as setting it does.
  server_.After({}, [&begins, goesOn = end.get_future().share()] {
    begins.set_value();
    goesOn.wait();
  });
  // Returns only once the thread is really held, so what the test does next meets a silent server.
  begins.get_future().wait();
  return end;
}
