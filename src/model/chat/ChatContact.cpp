/*
 * Merges what the server tells of a player into his contact, and puts the members of a room in
 * order.
 */
#include "model/chat/ChatContact.h"

#include "engine/language/Collation.h"
#include "model/chat/ChatState.h"

void ChatContact::SetDefinition(const Chat::Player& record) {
  const std::string name = record.playerName.value_or("");
  if (name.empty() && !Name().empty()) {
    Player.playerIsOnline = record.playerIsOnline;
  } else if (name == Name()) {
    Player = record;
  } else {
    // The other fields wait for a later record that comes under this name.
    Player.playerName = name;
    ChatState::Instance->OnPlayerRenamed(Player);
  }
  _onSet();
}

int ChatRoomContact::Compare(const ChatRoomContact& a, const ChatRoomContact& b) {
  if (a.Role != b.Role) return a.Role > b.Role ? -1 : 1;
  return Collate(a.Contact->Name(), b.Contact->Name());
}
