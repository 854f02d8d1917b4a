#pragma once

#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "protocol/PacketType.h"

/// The events of the game server's messages, by packet id. An event is there as soon as any file of
/// the program uses it.
class ServerEvents {
 public:
  /// Calls those who listen to this message; nobody may.
  static void Raise(std::int32_t packetId, const void* message);

 private:
  template <class Message>
  friend class ServerEvent;

  struct Entry {
    const void* event;
    void (*raise)(const void* event, const void* message);
  };
  static void Add(std::int32_t packetId, Entry entry);
};

/// Raised for every message of one kind that the game server sends.
template <class Message>
class ServerEvent : public Global<Event<const Message&>> {
 public:
  ServerEvent() {
    ServerEvents::Add(TypeOf<Message>().id, {this, [](const void* event, const void* message) {
                                               (*static_cast<const ServerEvent*>(event))(
                                                   *static_cast<const Message*>(message));
                                             }});
  }
};
