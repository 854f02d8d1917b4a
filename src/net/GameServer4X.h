#pragma once

#include <deque>

#include "core/MonoSingleton.h"
#include "engine/objects/Event.h"
#include "engine/objects/Global.h"
#include "protocol/Messages.h"
#include "protocol/Packet.h"

/// Raised for every message of one kind that the game server sends.
template <class Message>
using ServerEvent = Global<Event<const Message&>>;

/// The game server, as the features see it: what they send goes through here, and each of its
/// messages is an event, `GameServer4X::_onToast += {this, &Toasts::Show}`.
class GameServer4X : public MonoSingleton<GameServer4X>, public Server::Events<ServerEvent> {
 public:
  enum class Login { Needed, NotNeeded };
  /// Hears what became of a message: status 0 when the server has handled it, 1 when it failed, -1
  /// when the connection was lost before an answer came.
  using AckHandler = Callback<void(int messageId, int status)>;

  /// Puts a message into the queue. It goes out once the player is logged in, unless it is a part
  /// of that.
  static void Send(Packet packet, AckHandler acknowledged = {}, Login login = Login::Needed);

  struct Queued {
    Packet packet;
    AckHandler acknowledged;
    Login login;
  };
  std::deque<Queued> queue;
};
