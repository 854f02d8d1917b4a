/*
 * Turns one chat room into bindable fields for the scene and carries out what its buttons ask.
 * OnItemChanged subscribes to the room's events, and each event renews only the group of fields
 * that it touches; Refresh renews them all. Most of the Show methods use the item without a check,
 * so they may run only while there is one: Refresh turns to Clear otherwise, and the ears are
 * dropped whenever the item changes. Requests to the server answer later, when the view may
 * already show another room, so their callbacks hold on to the room or its id.
 */
#include "chat/window/ChatRoomView.h"

#include <limits>

#include "enums/Strings.h"
#include "model/map/BookmarkState.h"
#include "texts/StringTable.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/GeneralInfoDialog.h"

MEMBERS(ChatRoomView, RoomId, IsEnteredById, Name, Detail, WelcomeMessage, HasWelcomeMessage,
        IsAllianceRoom, IsTharnumRoom, IsPlayersRoom, IsConversation, PartnerId, IsPinnedRoom,
        IsActive, HasUnreadMessages, UnreadMessageString, Joined, RequestedToJoin, CanJoin,
        CanAskToJoin, ShowDeleteRoomButton, ShowDetailsButton, ShowPinButton, ShowLeaveButton,
        ChatMessages, MiniChatMessages, EndOfChatHistory, LoadingChatHistory, ParticipatingPlayers,
        RequestedPlayers, BannedPlayers, HasPendingRequests, HasBannedPlayers, populateChatMessages,
        populatePlayerRoles, populateMiniChatLines, ShowRoom, JoinRoom, LeaveRoom,
        RequestDeleteRoom, BookmarkChatRoom, LoadMessages)
MEMBERS(ChatRoomDynamicListView, restrictByRoomScope)

using Chat::PlayerRole;
using Chat::RoomAccess;
using ChatRoomType = ChatRoom::ChatRoomType;

namespace {

constexpr int kMostCounted = 98;

/// The other one of a conversation.
Ref<ChatContact> PartnerIn(const ChatRoom& room) {
  // Contacts are compared by reference, and the first that is not the local player is taken. If he
  // is alone in the room the result is empty, and DetailOf then reports the partner as offline.
  const Ref<ChatContact>& me = ChatState::Instance->LocalPlayer;
  for (const ChatRoomContact& member : room.PlayersInRoom) {
    if (member.Contact != me) return member.Contact;
  }
  return {};
}

std::string DetailOf(const ChatRoom& room) {
  switch (room.ChatType) {
    case ChatRoomType::Tharnum:
      return StringTable::GetString(Strings::CHAT_ROOM_OF_WORLD);
    case ChatRoomType::Alliance:
      return StringTable::GetString(Strings::CHAT_ROOM_OF_ALLIANCE);
    case ChatRoomType::Room:
      return OptionallyLocalisedString(Strings::CHAT_ROOM_MEMBERS,
                                       {ToText(room.PlayersInRoom.size())})
          .ToString();
    // Only a conversation gets past the switch; its detail is whether the partner is online.
    case ChatRoomType::PrivateMessage:
      break;
  }
  const Ref<ChatContact> partner = PartnerIn(room);
  const bool isThere = partner && partner->Player.playerIsOnline == Chat::PlayerStatus::ONLINE;
  return StringTable::GetString(isThere ? Strings::PLAYER_ONLINE : Strings::PLAYER_OFFLINE);
}

}  // namespace

std::string ChatRoomView::UnreadText(int count) {
  if (count <= 0) return "";
  // 98 gives "98", while 99 and 250 both give "99+". ChatWindow uses this for the sum over its
  // rooms as well.
  return count <= kMostCounted ? ToText(count) : ToText(kMostCounted + 1) + "+";
}

void ChatRoomView::OnEnable() {
  ItemView::OnEnable();
  Listen(ChatState::_onShowRoom, &ChatRoomView::ShowPins);
}

void ChatRoomView::OnItemChanged() {
  // Both ears go first, so that neither the former room nor its partner writes into fields that
  // now belong to another. The loading flag is reset too, since a request still under way was for
  // the former room.
  ear_.reset();
  partnerEar_.reset();
  LoadingChatHistory = false;
  if (!Item()) return;
  ear_.emplace();
  // Every subscription made through this belongs to ear_, so one reset ends them all.
  const auto hear = [&](auto& event, void (ChatRoomView::*operation)()) {
    // Whoever is not seen catches up when he is.
    event += {&*ear_, [this, operation] {
                if (ActiveAndEnabled()) (this->*operation)();
              }};
  };
  ChatRoom& room = *Item();
  hear(room._onLeaveRoom, &ChatRoomView::Refresh);
  hear(room._onRolesChange, &ChatRoomView::ShowRights);
  hear(room._onRolesChange, &ChatRoomView::ShowMembers);
  hear(room._onNewMessage, &ChatRoomView::ShowMessages);
  hear(room._onLoadMessages, &ChatRoomView::OnLoadMessages);
  hear(room.Name.Changed, &ChatRoomView::ShowKind);
  hear(room.Pinned.Changed, &ChatRoomView::ShowPins);
  hear(room.UnreadMessageCount.Changed, &ChatRoomView::ShowUnread);
}

void ChatRoomView::OnLoadMessages() {
  LoadingChatHistory = false;
  Refresh();
}

void ChatRoomView::Refresh() {
  ItemView::Refresh();
  // Everything below reads the item without asking again, so an empty one has to leave here.
  if (!Item()) return Clear();
  WelcomeMessage = Item()->WelcomeMessageString;
  HasWelcomeMessage = !WelcomeMessage->empty();
  ShowKind();
  ShowRights();
  ShowMessages();
  ShowMembers();
  ShowUnread();
  ShowPins();
}

/// The player has left his last room.
void ChatRoomView::Clear() {
  Name = "";
  ChatMessages = MiniChatMessages = Messages();
  HasPendingRequests = ShowDetailsButton = false;
}

void ChatRoomView::ShowKind() {
  const ChatRoom& room = *Item();
  RoomId = room.Id;
  IsEnteredById = room.Type == Chat::RoomType::ROOM && room.Access != RoomAccess::INVITE;
  Name = room.Name;
  Detail = DetailOf(room);
  IsTharnumRoom = room.ChatType == ChatRoomType::Tharnum;
  IsAllianceRoom = room.ChatType == ChatRoomType::Alliance;
  IsPlayersRoom = room.ChatType == ChatRoomType::Room;
  IsConversation = room.ChatType == ChatRoomType::PrivateMessage;
  const Ref<ChatContact> partner = IsConversation ? PartnerIn(room) : nullptr;
  PartnerId = partner ? partner->Player.tharnumPlayerId : "";
  // This method runs again when the room's name changes, so the former subscription is dropped
  // before a new one is made; otherwise they would pile up.
  partnerEar_.reset();
  if (!partner) return;
  partnerEar_.emplace();
  // The item is still this conversation when the partner changes, because OnItemChanged drops
  // partnerEar_ along with the former room.
  partner->_onSet += {&*partnerEar_, [this] { Detail = DetailOf(*Item()); }};
}

void ChatRoomView::ShowRights() {
  const ChatRoom& room = *Item();
  const PlayerRole role = room.LocalPlayerRole();
  const bool isOwner = role == PlayerRole::OWNER;
  Joined = room.LocalPlayerJoined();
  RequestedToJoin = role == PlayerRole::REQUESTED;
  // Somebody outside can join an OPEN room at once and ask to join a REQUEST room; with INVITE
  // both flags stay false. Whoever has asked already is no longer outside, so he is not offered it
  // twice.
  const bool isOutside = !Joined && !RequestedToJoin;
  CanJoin = isOutside && room.Access == RoomAccess::OPEN;
  CanAskToJoin = isOutside && room.Access == RoomAccess::REQUEST;
  ShowDetailsButton = room.CanBeLeft();
  ShowPinButton = room.Type == Chat::RoomType::ROOM;
  ShowDeleteRoomButton = ShowPinButton && isOwner;
  // An owner gets no button to leave; in a room of type ROOM he has the one to delete it instead.
  ShowLeaveButton = room.CanBeLeft() && !isOwner;
}

void ChatRoomView::ShowMessages() {
  const Messages& all = Item()->Messages;
  EndOfChatHistory = Item()->EndOfChatHistory;
  if (populateChatMessages) ChatMessages = all;
  if (populateMiniChatLines <= 0) return;
  // With 10 messages and 3 lines the last 3 are taken; with 2 messages and 3 lines both. Without
  // the minimum the iterator would start before the first message.
  const std::ptrdiff_t count = std::min<std::ptrdiff_t>(std::ssize(all), populateMiniChatLines);
  MiniChatMessages = Messages(all.end() - count, all.end());
}

void ChatRoomView::ShowMembers() {
  // The detail of a players' room contains the number of its members, so it is renewed even where
  // the scene shows no member lists.
  Detail = DetailOf(*Item());
  if (!populatePlayerRoles) return;
  ParticipatingPlayers = Item()->PlayersInRoom;
  RequestedPlayers = Item()->RequestedPlayers;
  BannedPlayers = Item()->BannedPlayers;
  HasPendingRequests = !RequestedPlayers->empty();
  HasBannedPlayers = !BannedPlayers->empty();
}

void ChatRoomView::ShowUnread() {
  const int count = Item()->UnreadMessageCount;
  HasUnreadMessages = count > 0;
  UnreadMessageString = UnreadText(count);
}

void ChatRoomView::ShowPins() {
  // Unlike the other Show methods this one also listens to ChatState::_onShowRoom, which can come
  // while the view has no room.
  if (!Item()) return;
  IsPinnedRoom = Item()->Pinned && Item()->CanBeLeft();
  IsActive = ChatState::ActiveChatRoom == Item();
}

void ChatRoomView::ShowRoom() {
  if (Item()) ChatState::Instance->ShowRoom(std::string(Item()->Id));
}

void ChatRoomView::JoinRoom() {
  if (!Item()) return;
  // A refusal is told in any case, but the fields change only if the view still shows the room
  // that was asked for. They are set from its access without waiting for the room's own events:
  // OPEN counts as joined, REQUEST as requested.
  const auto answered = [this, room = Item()](int status) {
    ChatState::TellIfRefused(status);
    if (room != Item() || !IsHandled(status)) return;
    Joined = room->Access == RoomAccess::OPEN;
    RequestedToJoin = room->Access == RoomAccess::REQUEST;
    CanJoin = CanAskToJoin = false;
  };
  ChatState::Instance->DoJoinRoomRequest(std::string(Item()->Id), {this, answered});
}

void ChatRoomView::LeaveRoom() {
  if (!Item()) return;
  // Holds a copy of the id instead of the view, so that the confirmation still means the same room
  // if the view has moved on to another.
  const auto leave = [id = Item()->Id] { ChatState::Instance->DoLeaveRoomRequest(id); };
  ConfirmationDialog::ShowConfirm(
      {.headingText = Strings::CHAT_CONFIRM_LEAVE_ROOM_TITLE,
       .infoText = {Strings::CHAT_CONFIRM_LEAVE_ROOM_MESSAGE, {*Item()->Name}},
       .okAction = {kNoOwner, leave},
       .okText = Strings::BUTTON_LEAVE,
       .cancelText = Strings::BUTTON_STAY});
}

void ChatRoomView::RequestDeleteRoom() {
  if (!Item()) return;
  // The owner has to be the last one in the room. With a second member the player gets only a
  // notice, and no request is made.
  if (Item()->PlayersInRoom.size() > 1) {
    return GeneralInfoDialog::ShowDialog(
        {Strings::CHAT_DELETE_ROOM, Strings::CHAT_WARNING_DELETE_ROOM_EMPTY});
  }
  const auto remove = [id = Item()->Id] {
    // Looks the room up by its id at the time of the call, so it sees whether the room has left
    // the joined ones since the request.
    const auto isGone = [id] { return !ChatState::Instance->JoinedChatRooms.ContainsKey(id); };
    ChatState::Ask(Chat::DeleteRoomRequest{.roomId = id}, {}, {kNoOwner, isGone});
  };
  ConfirmationDialog::ShowConfirm({.headingText = Strings::CHAT_DELETE_ROOM,
                                   .infoText = Strings::CHAT_DELETE_ROOM_CONFIRM,
                                   .okAction = {kNoOwner, remove},
                                   .okText = Strings::BUTTON_DELETE,
                                   .cancelText = Strings::BUTTON_KEEP});
}

void ChatRoomView::BookmarkChatRoom() {
  if (!Item()) return;
  BookmarkState::Instance->PromptAddBookmark(New<BookmarkDataTypeChatRoom>(Item()->Id),
                                             Item()->Name);
}

void ChatRoomView::LoadMessages() {
  // Allows one request at a time, as a second one would ask for the same messages again, and none
  // once the beginning of the history is reached.
  if (!Item() || EndOfChatHistory || LoadingChatHistory) return;
  LoadingChatHistory = true;
  const Messages& known = Item()->Messages;
  // Asks for what is older than the first known message. With none known the largest possible time
  // stands in, so that no message is too new.
  const std::int64_t before =
      known.empty() ? std::numeric_limits<std::int64_t>::max() : known.front()->Message().time;
  const auto answered = [this, room = Item()] {
    // If another room is shown by now, the flag belongs to that room, which may have a request of
    // its own under way.
    if (room == Item()) LoadingChatHistory = false;
  };
  ChatState::Send(Chat::RequestMessages{.roomId = Item()->Id, .beforeTime = before},
                  {this, answered});
}

bool ChatRoomDynamicListView::IncludeItem(const Ref<ChatRoom>& room) {
  // Without the restriction each room is let through and the scope is not looked at.
  return !restrictByRoomScope ||
         ChatState::Instance->ValidateLocalPlayerForExistingChatRoomScope(*room);
}
