/*
 * Keeps a chat room in step with the server. UpdateDefinition replaces everything with a full
 * record; the OnNotify methods and OnMessages then apply single changes. PlayerRoles and Messages
 * are what the server told, while the player lists and the name are derived from them by the
 * Refresh methods, which have to run after a change. ChatState supplies the local player, the
 * contacts, and the active and the pinned room.
 */
#include "model/chat/ChatRoom.h"

#include <algorithm>
#include <unordered_set>

#include "diagnostics/VNOutput.h"
#include "engine/language/Collation.h"
#include "engine/language/Format.h"
#include "engine/values/EnumInfo.h"
#include "model/alliance/AllianceState.h"
#include "model/chat/ChatState.h"
#include "texts/OptionallyLocalisedString.h"
#include "texts/StringTable.h"

using Chat::PlayerRole;
using Chat::RoomScope;
using Chat::RoomType;

ENUM_MEMBERS(ChatRoom::ChatRoomType, Tharnum, Alliance, Room, PrivateMessage)

namespace {

// A range test, so it depends on the order in which PlayerRole lists its values.
bool TakesPart(PlayerRole role) { return role >= PlayerRole::USER && role <= PlayerRole::OWNER; }

bool IsLocalPlayer(std::string_view playerId) {
  // While the local player is not known yet, nobody is taken for him.
  const Ref<ChatContact>& me = ChatState::Instance->LocalPlayer;
  return me && me->Id() == playerId;
}

std::string NameOfAlliance(const std::string& allianceId) {
  const Ref<AllianceData> alliance = AllianceState::GetAlliance(allianceId, true);
  return alliance ? alliance->AllianceName : "";
}

std::string Wrapped(Strings pattern, const std::string& name) {
  return OptionallyLocalisedString(pattern, {name}).ToString();
}

}  // namespace

ChatRoom::ChatRoom(const Chat::Room& record) {
  // A reset of the chat looks to listeners as if the player had left the room.
  ChatState::_onResetState += {this, [this] { _onLeaveRoom(); }};
  UpdateDefinition(record);
}

// VIEWER also stands for a local player who is unknown or has no role in this room.
PlayerRole ChatRoom::LocalPlayerRole() const {
  const Ref<ChatContact>& me = ChatState::Instance->LocalPlayer;
  const PlayerRole* role = me ? PlayerRoles.Find(me->Id()) : nullptr;
  return role ? *role : PlayerRole::VIEWER;
}

bool ChatRoom::LocalPlayerJoined() const { return TakesPart(LocalPlayerRole()); }

void ChatRoom::UpdateDefinition(const Chat::Room& record) {
  Id = record.roomId.value_or("");
  ServerName = record.roomName.value_or("");
  Type = record.roomType;
  Scope = record.roomScope;
  Access = record.roomAccess;
  AllianceId = record.allianceId;
  TharnumId = record.tharnumId;
  Messages.clear();
  for (const Chat::Message& message : record.messages)
    Messages.push_back(New<ChatMessage>(message));
  // The messages were just replaced, so older pages may have to be loaded again.
  EndOfChatHistory = false;
  PlayerRoles.Clear();
  for (const Chat::Role& role : record.players) {
    PlayerRoles[role.playerId.value_or("")] = role.playerRole;
  }
  // Comes after messages and roles are filled, since a private chat takes its name from them, and
  // before RefreshPlayersAndRequests, which depends on ChatType.
  RefreshRoomNameAndType();
  const Ref<ChatContact>& me = ChatState::Instance->LocalPlayer;
  // Sets only the flag. Unlike SetPinned it leaves ChatState::PinnedRoom alone.
  Pinned = Type == RoomType::STREAM || (me && std::ranges::count(me->Player.pinnedRoomIds, Id) > 0);
  WelcomeMessageString =
      record.welcomeMessage ? ChatMessage(*record.welcomeMessage).GetOriginalMessage() : "";
  // An empty room stands where one with a message of this moment would.
  LastMessageReceivedAt = Messages.empty() ? DateTime::Now() : Messages.back()->Time();
  // Nothing is unread in the room that the player has open, whatever the record counts.
  UnreadMessageCount = ChatState::ActiveChatRoom == this ? 0 : record.unreadMessageCount;
  RefreshPlayersAndRequests();
  _onLoadMessages();
}

void ChatRoom::RefreshRoomNameAndType() {
  // Rooms and private chats are settled by their type; only a stream goes on to the scope.
  switch (Type) {
    case RoomType::ROOM:
      ChatType = ChatRoomType::Room;
      Name = Wrapped(Strings::CHAT_ROOM_NAME_TEMPLATE_ROOM, ServerName);
      return;
    case RoomType::PRIVATE_MESSAGE:
      ChatType = ChatRoomType::PrivateMessage;
      Name = Wrapped(Strings::CHAT_ROOM_NAME_TEMPLATE_PM, NameOfOther());
      return;
    case RoomType::STREAM:
      break;
  }
  switch (Scope) {
    case RoomScope::ALLIANCE:
      ChatType = ChatRoomType::Alliance;
      Name = Wrapped(Strings::CHAT_ROOM_NAME_TEMPLATE_ALLIANCE, NameOfAlliance(AllianceId));
      return;
    case RoomScope::THARNUM:
      ChatType = ChatRoomType::Tharnum;
      Name = Wrapped(Strings::CHAT_ROOM_NAME_TEMPLATE_THARNUM, TharnumId);
      return;
    case RoomScope::GLOBAL:
      // Shares the type with the Tharnum stream, so RefreshPlayersAndRequests keeps no player
      // lists for it either.
      ChatType = ChatRoomType::Tharnum;
      Name = ServerName;
      return;
  }
  // Reached with name and ChatType still as they were before.
  VNOutput::LogError("Unhandled RoomType");
}

std::string ChatRoom::NameOfOther() const {
  std::string name;
  for (const auto& [playerId, role] : PlayerRoles) {
    if (IsLocalPlayer(playerId)) continue;
    const Ref<ChatContact>* other = ChatState::Instance->Players.Find(playerId);
    // No break here: with several known others, the last one in the roles gives the name.
    if (other) name = (*other)->Name();
  }
  return name.empty() ? NameOfFormerOther() : name;
}

/// He has left it, but what he said is there.
std::string ChatRoom::NameOfFormerOther() const {
  for (const Ref<ChatMessage>& message : Messages) {
    const Chat::Message& said = message->Message();
    // Messages without an author, and the player's own, don't tell who the other one was.
    if (said.playerId.empty() || IsLocalPlayer(said.playerId)) continue;
    return ChatState::Instance->GetPlayerName(said.playerId, said.playerName);
  }
  return StringTable::GetString(Strings::CHAT_CONVERSATION);
}

void ChatRoom::RefreshPlayersAndRequests() {
  PlayersInRoom.clear();
  RequestedPlayers.clear();
  BannedPlayers.clear();
  // The lists stay empty for these streams, and _onRolesChange is not raised.
  if (ChatType == ChatRoomType::Tharnum) return;
  // Anyone below a moderator gets empty lists of requests and bans, even if such roles are known.
  const bool decides = LocalPlayerRole() >= PlayerRole::MODERATOR;
  for (const auto& [playerId, role] : PlayerRoles) {
    const Ref<ChatContact>* contact = ChatState::Instance->Players.Find(playerId);
    if (!contact) {
      // Of a room that was only found, nobody tells who is in it.
      if (LocalPlayerJoined()) {
        VNOutput::LogError(Format(
            "ChatRoom: got a PlayerRole but don't have a ChatContact. playerId: {0}, roomName: {1}",
            playerId, *Name));
      }
      continue;
    }
    const ChatRoomContact member{*contact, Id, role};
    if (role == PlayerRole::BANNED && decides) BannedPlayers.push_back(member);
    if (role == PlayerRole::REQUESTED && decides) RequestedPlayers.push_back(member);
    if (TakesPart(role)) PlayersInRoom.push_back(member);
  }
  _onRolesChange();
}

void ChatRoom::SetPinned(bool pin) {
  Pinned = pin;
  // Other types keep only their flag; PinnedRoom is for a single room of type ROOM.
  if (Type != RoomType::ROOM) return;
  const Ref<ChatRoom> pinned = ChatState::PinnedRoom;
  if (pin && pinned == this) return;
  if (pin) {
    // Set before the old room is released. If B replaces A, then A.SetPinned(false) finds B in
    // PinnedRoom and only clears its own flag; the other way round PinnedRoom would be empty in
    // between.
    ChatState::PinnedRoom = Ref<ChatRoom>(shared_from_this());
    if (pinned) pinned->SetPinned(false);
  } else if (pinned == this) {
    ChatState::PinnedRoom = nullptr;
  }
}

bool ChatRoom::Holds(const Chat::Message& message) const {
  const std::string_view id = ChatMessage::IdOf(message);
  // A message without an id never counts as held, since nothing tells it from others of that sort.
  return !id.empty() && std::any_of(Messages.rbegin(), Messages.rend(),
                                    [&](const auto& known) { return known->Id() == id; });
}

std::span<const Ref<ChatMessage>> ChatRoom::After(std::string_view messageId) const {
  const auto last = std::find_if(Messages.rbegin(), Messages.rend(),
                                 [&](const auto& one) { return one->Id() == messageId; });
  // base() of a reverse iterator points just behind the match: of a, b, c, the id of b gives c. An
  // unknown id gives all messages, as rend().base() is the beginning. The span is valid only until
  // Messages changes.
  return {last.base(), Messages.end()};
}

void ChatRoom::OnNotifyMessage(const Chat::Message& record) {
  // A record with nothing to show is dropped before it can raise the unread count or move the room
  // up.
  if (record.translations.empty() && !record.isSystemMessage && !record.bookmark) return;
  // A Ref of its own, so the message outlasts any change a listener makes to Messages.
  const Ref<ChatMessage> message = Messages.emplace_back(New<ChatMessage>(record));
  LastMessageReceivedAt = message->Time();
  UnreadMessageCount = ChatState::ActiveChatRoom == this ? 0 : UnreadMessageCount + 1;
  _onNewMessage(message);
}

void ChatRoom::OnMessages(const Chat::Messages& page) {
  EndOfChatHistory = page.isEndOfHistory;
  std::unordered_set<std::string_view> known;
  for (const Ref<ChatMessage>& message : Messages) known.insert(message->Id());
  // Messages without an id all share the empty key; left in, it would make every such message of
  // the page look known.
  known.erase("");
  std::vector<Ref<ChatMessage>> all;
  for (const Chat::Message& message : page.messages) {
    if (!known.contains(ChatMessage::IdOf(message))) all.push_back(New<ChatMessage>(message));
  }
  // The page goes in front of what is held: 1, 2, 3 from the server and 3, 4 held become 1, 2, 3,
  // 4, with the held 3 kept.
  all.insert(all.end(), Messages.begin(), Messages.end());
  Messages = std::move(all);
  if (Type == RoomType::PRIVATE_MESSAGE) RefreshRoomNameAndType();  // who has left may speak here
  _onLoadMessages();
}

void ChatRoom::OnNotifyJoinedRoom(const std::string& playerId) {
  // Overwrites a REQUESTED entry, so an accepted request becomes a membership.
  PlayerRoles[playerId] = PlayerRole::USER;
  if (Type == RoomType::PRIVATE_MESSAGE) RefreshRoomNameAndType();
  RefreshPlayersAndRequests();
}

void ChatRoom::OnNotifyLeftRoom(const std::string& playerId) {
  if (PlayerRoles.Remove(playerId)) RefreshPlayersAndRequests();
  // Raised after the lists are up to date, and even if the local player had no role here.
  if (IsLocalPlayer(playerId)) _onLeaveRoom();
}

void ChatRoom::OnNotifyJoinRoomRequest(const std::string& playerId, bool rejected) {
  // A rejection needs an entry to remove, and a request must not find one. So a repeated request
  // can't turn a member back into someone who waits.
  if (rejected != PlayerRoles.ContainsKey(playerId)) return;
  rejected ? void(PlayerRoles.Remove(playerId))
           : void(PlayerRoles.Add(playerId, PlayerRole::REQUESTED));
  RefreshPlayersAndRequests();
}

void ChatRoom::OnNotifyPlayerRole(const Chat::NotifyPlayerRole& change) {
  const std::string playerId = change.playerId.value_or("");
  PlayerRole* role = PlayerRoles.Find(playerId);
  if (!role) {
    return VNOutput::LogError("received a OnNotifyPlayerRole for a player not in the roles list");
  }
  // Extra roles are not looked at either when the role is unchanged.
  if (*role == change.newRole) return;
  *role = change.newRole;
  // Only a change of the player's own role brings in the roles of others; they are entered before
  // the refresh, so the new lists include them.
  if (IsLocalPlayer(playerId)) {
    for (const Chat::Role& one : change.extraRoles) {
      PlayerRoles[one.playerId.value_or("")] = one.playerRole;
    }
  }
  RefreshPlayersAndRequests();
}

int ChatRoom::Compare(const ChatRoom& a, const ChatRoom& b) {
  if (&a == &b) return 0;
  if (a.ChatType != b.ChatType) return a.ChatType < b.ChatType ? -1 : 1;
  // Within a type, pinned comes before time: a pinned room last heard from at 9:00 stands above an
  // unpinned one from 10:00.
  if (a.Pinned != b.Pinned) return a.Pinned ? -1 : 1;
  if (a.LastMessageReceivedAt != b.LastMessageReceivedAt) {
    return a.LastMessageReceivedAt > b.LastMessageReceivedAt ? -1 : 1;
  }
  return Collate(*b.Name, *a.Name);
}
