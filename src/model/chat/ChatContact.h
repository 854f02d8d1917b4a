#pragma once

#include "engine/values/Event.h"
#include "engine/values/Ref.h"
#include "protocol/Chat.h"

/// A player of the chat, as the client heard of him last. He has an id in the chat, and another one
/// in the game.
class ChatContact {
 public:
  explicit ChatContact(Chat::Player record) : Player(std::move(record)) {}

  Chat::Player Player;
  Event<> _onSet;

  std::string Id() const { return Player.playerId.value_or(""); }
  std::string Name() const { return Player.playerName.value_or(""); }

  /// Takes over what the server tells now. Of a record with a new name only that is taken, and his
  /// messages bear it, too; one without a name only tells whether he is there.
  void SetDefinition(const Chat::Player& record);
};

/// A player as a member of one room.
struct ChatRoomContact {
  Ref<ChatContact> Contact;
  std::string RoomId;
  Chat::PlayerRole Role{};

  /// Who may do most comes first, then by name.
  static int Compare(const ChatRoomContact& a, const ChatRoomContact& b);
  bool operator==(const ChatRoomContact&) const = default;
};
