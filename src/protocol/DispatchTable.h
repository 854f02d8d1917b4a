#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string_view>
#include <unordered_map>

#include "protocol/PacketType.h"

/// Ends the handling of a received message: called exactly once, at once or later, without an error
/// when it was handled. The connection then acknowledges the message.
using DispatchComplete = std::function<void(std::exception_ptr error)>;

/// A message that no receiver handles: one that only clients send, or one of another schema.
struct UnexpectedMessage : std::runtime_error {
  using runtime_error::runtime_error;
};

/// Turns the packets of one server into calls with typed messages. A receiver names the messages
/// that it handles; all others fail.
///
///   DispatchTable table(Chat::packets);
///   table.On<Chat::RoomData>([this](const auto& message) { Update(*message->room); });
class DispatchTable {
 public:
  /// Hears of a message of any kind, and completes it, perhaps later.
  using Handler =
      std::function<void(const std::shared_ptr<const void>& message, const DispatchComplete&)>;

  explicit DispatchTable(PacketTypes types);

  /// The message is handled when the handler returns, and may be kept.
  template <class Message>
  void On(std::function<void(const std::shared_ptr<const Message>&)> handler) {
    OnOpen<Message>([handler = std::move(handler)](const auto& message, const auto& complete) {
      handler(message);
      complete(nullptr);
    });
  }

  /// The handler itself completes the message, perhaps later.
  template <class Message>
  void OnOpen(
      std::function<void(const std::shared_ptr<const Message>&, const DispatchComplete&)> handler) {
    OnOpen(TypeOf<Message>(),
           [handler = std::move(handler)](const auto& message, const auto& complete) {
             handler(std::static_pointer_cast<const Message>(message), complete);
           });
  }
  void OnOpen(const PacketType& type, Handler handler);

  /// Reads the message and calls its handler. What either throws means that the message failed;
  /// `complete` is not called then. Throws UnexpectedMessage where there is no handler.
  void Dispatch(std::int32_t packetId, std::string_view body,
                const DispatchComplete& complete) const;

  /// For logs; empty for a packet id that the server does not have.
  std::string_view NameOf(std::int32_t packetId) const;

 private:
  std::unordered_map<std::int32_t, std::string_view> names_;
  struct Entry {
    const PacketType* type;
    Handler handler;
  };
  std::unordered_map<std::int32_t, Entry> handlers_;
};
