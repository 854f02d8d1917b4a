#include "PacketPeer.h"

#include <cstring>

#include "protocol/Messages.h"
#include "protocol/Session.h"

namespace {

std::int32_t IntAt(std::string_view packet, std::size_t at) {
  std::int32_t number = 0;
  std::memcpy(&number, packet.substr(at, 4).data(), 4);
  return number;
}

std::string Bytes(std::initializer_list<std::int32_t> numbers) {
  return {reinterpret_cast<const char*>(numbers.begin()), numbers.size() * 4};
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
  {
    std::lock_guard lock(mutex_);
    heard_.push_back(id ? std::string(names_.NameOf(id))
                        : "ack " + std::to_string(word >> 1) + ": " +
                              std::to_string(IntAt(packet, 8)));
  }
  if (id == Server::SyncClocks::PacketId) {
    auto answer = ReadBody<Server::SyncClocks>(packet.substr(8));
    answer.serverTime = answer.clientTime + 10'000;
    session->Send(std::string(std::string_view(Packet(answer).bytes)));
  }
  if (id && acknowledges) session->Send(Bytes({0, word & ~1, 0}));
}

std::vector<std::string> PacketPeer::Heard() {
  std::lock_guard lock(mutex_);
  return std::exchange(heard_, {});
}

void PacketPeer::Send(Packet packet, int messageId) {
  packet.SetMessageWord(messageId << 1 | (messageId != 0));
  SendRaw(std::string(std::string_view(packet.bytes)));
}
