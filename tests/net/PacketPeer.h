#pragma once

#include <atomic>
#include <future>
#include <mutex>
#include <string>
#include <vector>

#include "protocol/DispatchTable.h"
#include "protocol/Packet.h"
#include "world/WebSocketServer.h"

/// A game server of few words: it tells the time, has a log of toasts that is always empty and
/// acknowledges what it hears. It does the rest when it is told to.
class PacketPeer {
 public:
  explicit PacketPeer(std::optional<Certificate> certificate = {});

  std::string Url() const { return server_.Url(); }
  /// What has arrived since the last call: "AuthRequest" for a message, "ack 5: 0" for a status.
  std::vector<std::string> Heard();
  int Connections() const { return connections_; }

  /// On the newest connection. Asks for an acknowledgement if the message has a number.
  void Send(Packet packet, int messageId = 0);
  void SendRaw(std::string packet) {
    OnNewest([&](auto& session) { session.Send(std::move(packet)); });
  }
  void Close(int code) {
    OnNewest([&](auto& session) { session.Close(code, "for a test"); });
  }
  void Cut() {
    OnNewest([](auto& session) { session.Cut(); });
  }
  /// It hears nothing until the promise goes.
  std::promise<void> FallSilent();

  std::atomic<bool> acknowledges = true;

 private:
  using Session = WebSocketServer::Session;

  void Receive(const Session& session, std::string_view packet);
  template <class Do>
  void OnNewest(const Do& act) {
    std::unique_lock lock(mutex_);
    Session session = newest_.lock();
    lock.unlock();
    if (session) act(*session);
  }

  const DispatchTable names_;
  std::mutex mutex_;  // guards the next two
  std::vector<std::string> heard_;
  std::weak_ptr<WebSocketSession> newest_;  // sessions end before their server
  std::atomic<int> connections_ = 0;
  WebSocketServer server_;  // last: its thread uses the others
};
