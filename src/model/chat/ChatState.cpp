/*
 * Keeps the player's side of the chat over one connection: it logs in, mirrors the rooms, contacts
 * and lists that the server reports, and sends the player's requests. Packets come in through the
 * table from Receivers, change the state, and are then announced by the events. Requests go out
 * through Send, and the status of their acknowledgement decides what follows; where it was lost,
 * the mirrored state is searched for the effect. A newly opened socket wipes that state and logs
 * in again. What the player has read, opened and written is kept aside meanwhile, and LoadLogin
 * and ReturnUnsaid bring it back.
 */
#include "model/chat/ChatState.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/CRCUtils.h"
#include "engine/language/Trim.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/NotificationTypes.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/map/ChatFacts.h"
#include "model/notifications/ToastSystem.h"
#include "net/Client.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/DispatchTable.h"
#include "protocol/ProtoHash.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(ChatState)

using Chat::ConnectionError;
using Chat::RoomScope;

// Connect sets it before it connects, and compares it with the setting to see whether the server
// has changed.
Global<std::string> ChatState::LastUsedServerURL;
// RemoveRoom and ClearLogin reset both before _onCloseRoom goes out, so its listeners don't find
// the closed room here.
Global<Ref<ChatRoom>> ChatState::ActiveChatRoom, ChatState::PinnedRoom;
// It belongs to the active room. After ReturnUnsaid it begins with the lines that couldn't be
// sent, which returned_ remembers.
Global<std::string> ChatState::Draft;
// Empty from ClearLogin until LoadLogin has read the next answer.
Global<std::optional<Chat::ChatSettings>> ChatState::Settings;
Global<Event<>> ChatState::_onUpdateSettings, ChatState::_onLoginComplete,
    ChatState::_onDisconnected, ChatState::_onResetState, ChatState::_onShowRoom,
    ChatState::_onDraftChanged, ChatState::_onMessageReceived, ChatState::_onPlayerMuteUpdate,
    ChatState::_onSavedMessageIdsUpdated;
Global<Event<const Ref<ChatRoom>&>> ChatState::_onChatRoomJoined;
Global<Event<const std::string&>> ChatState::_onCloseRoom;
Global<Event<const Chat::SearchRoomsResponse&>> ChatState::_onSearchRoomsResponse;
Global<Event<const Chat::SearchPlayersResponse&>> ChatState::_onSearchPlayersResponse;
Global<Event<const std::vector<Chat::Player>&>> ChatState::_onUpdateMuteList;
Global<Event<const std::vector<Chat::Message>&>> ChatState::_onRequestSavedMessageResult;

namespace {

void Tell(const OptionallyLocalisedString& news) {
  ToastSystem::QueueToast(
      {.Type = NotificationTypes::GenericOnline, .Title = Strings::MENU_CHAT, .Message = news});
}

bool Contains(const std::vector<std::string>& ids, std::string_view id) {
  return std::ranges::count(ids, id) > 0;
}

/// The first of them, where there are several.
bool RemoveOne(std::vector<std::string>& ids, std::string_view id) {
  const auto found = std::ranges::find(ids, id);
  if (found == ids.end()) return false;
  ids.erase(found);
  return true;
}

// The list runs from the oldest to the newest, so the last one is the newest. A room without
// messages gives an empty ID.
std::string LastIn(const ChatRoom& room) {
  return std::string(room.Messages.empty() ? "" : room.Messages.back()->Id());
}

// The space stands only between two texts that aren't empty: "a" and "b" give "a b", while "" and
// "b" give "b".
std::string Joined(const std::string& first, const std::string& second) {
  return first + (first.empty() || second.empty() ? "" : " ") + second;
}

}  // namespace

// The connection and its login.

void ChatState::OnCreate() {
  MonoSingleton::OnCreate();
  // Another instance than the one that the singleton keeps opens no connection and leaves the
  // facts as they are.
  if (Instance != this) return;
  connection_ =
      std::make_unique<ServerConnection>(ServerConnection::ConnectionType::Chat, Receivers());
  ProvideFacts();
}

void ChatState::OnEnable() {
  Listen(connection_->_onSocketOpen, &ChatState::OnSocketOpen);
  Listen(connection_->_onUnrecoverableDisconnect, [] { _onDisconnected(); });
  Listen(GameServer4X::_onInitialChatLoginResponse, &ChatState::Connect);
}

void ChatState::ProvideFacts() {
  // It reads nothing but a global, so it has no owner; the facts below use this object and are
  // bound to it.
  GameFacts::ChatServer = {kNoOwner, [] {
                             const std::string& url = LastUsedServerURL;
                             return url.empty() ? std::nullopt : std::optional(url);
                           }};
  const auto tellIfGone = [](int status) {
    if (IsRefused(status)) Tell(Strings::CHAT_ROOM_GONE);
  };
  ChatFacts::JoinRoom = {this, [=, this](const std::string& roomId) {
                           DoJoinRoomRequest(roomId, {kNoOwner, tellIfGone});
                         }};
  // An empty ID means the room that is open. Where none is open it stays empty.
  const auto targetOf = [this](const std::string& roomId) {
    return roomId.empty() && ActiveChatRoom ? ActiveChatRoom->Id : roomId;
  };
  ChatFacts::CanShare = {this, [=, this](const std::string& roomId) {
                           return LoginCompleted && JoinedChatRooms.ContainsKey(targetOf(roomId));
                         }};
  ChatFacts::Share = {this,
                      [=, this](const Chat::ChatBookmark& bookmark, const std::string& roomId) {
                        // This must come first, because the next line takes for granted that the
                        // room is among the joined ones.
                        if (!ChatFacts::CanShare(roomId)) return false;
                        ShareBookmark(*JoinedChatRooms.At(targetOf(roomId)), bookmark);
                        return true;
                      }};
}

Handle<ServerConnection> ChatState::Connection() {
  return Instance ? Handle(Instance->connection_.get()) : nullptr;
}

// The acknowledgement may be called before this returns, with -1 for both values, so callers must
// have their own state ready beforehand. An instance must exist.
void ChatState::Send(Packet packet, AckHandler acknowledged, Login login) {
  ServerConnection& connection = *Instance->connection_;
  // Connect does nothing for an outdated version or an empty address, which is why the connection
  // is asked once more after it.
  if (connection.IsOver()) Instance->Connect();
  if (connection.IsOver()) return acknowledged(-1, -1);  // it would wait for ever
  connection.Send(std::move(packet), std::move(acknowledged), login);
}

// For requests whose effect shows in the state. A lost acknowledgement doesn't tell whether the
// server has acted, so hasHappened looks for the effect, and the player is told of the loss only
// where it isn't found. Leaving a room is an example: if the room is gone already, nothing is
// shown.
void ChatState::Ask(Packet request, const Callback<void()>& done,
                    const Callback<bool()>& hasHappened) {
  Send(std::move(request), {kNoOwner, [done, hasHappened](int, int status) {
                              TellIfRefused(status);
                              if (IsHandled(status)) done();
                              if (IsLost(status) && !hasHappened()) RefusalMessage::ShowLost();
                            }});
}

void ChatState::TellIfRefused(int status) {
  if (IsRefused(status)) Tell(Strings::CHAT_REFUSED);
}

void ChatState::OnUpdate() {
  // Of an outdated one the end is still to be told.
  if (!VersionIsOutdated || !connection_->IsOver()) connection_->UpdateConnection();
  // Tried at each update and not just when an answer comes, since the lines may also be waiting
  // for their room to be opened.
  ReturnUnsaid();
}

// A connection to an address that the setting no longer names doesn't count, so that Connect can
// move on to the new one.
bool ChatState::IsAlreadyConnected() const {
  return LastUsedServerURL ==
             GameDefinitions::GlobalSettingAsString(GlobalSettings::ChatServerUrl) &&
         connection_->GetClient().IsConnected();
}

void ChatState::Connect() {
  const std::string url = GameDefinitions::GlobalSettingAsString(GlobalSettings::ChatServerUrl);
  if (VersionIsOutdated || url.empty() || IsAlreadyConnected()) return;
  // The same address with a connection that isn't over is only reconnected. If the setting has
  // gone from A to B, this is false, B is remembered and a connection to B is made.
  const bool isRenewed = LastUsedServerURL == url && !connection_->IsOver();
  if (isRenewed) return connection_->ForceReconnect();
  LastUsedServerURL = url;
  connection_->ConnectToServer(url);
}

void ChatState::OnSocketOpen() {
  // Saved before ClearLogin drops the rooms. If the socket opens again before a login was loaded,
  // no room is active and none is joined, so the room and the counts saved the first time stay.
  if (ActiveChatRoom) roomToReturnTo_ = ActiveChatRoom->Id;
  for (const auto& [id, room] : JoinedChatRooms) {
    read_[id] = {.last = LastIn(*room), .unread = room->UnreadMessageCount};
  }
  ClearLogin();
  isAccepted_ = false;
  const auto answered = [this](int, int status) {
    // A lost answer says nothing about the login, and without a connection there is nothing left
    // to end.
    if (IsLost(status) || !connection_->GetClient().IsConnected()) return;
    if (!IsHandled(status)) return connection_->ForceDisconnect(true);
    isAccepted_ = true;
    ReleaseMessages();
  };
  // This packet brings the login about, so it can't wait for one.
  Send(Chat::InitRequest{.accessToken = ServerConnection::AccessToken(),
                         .protoHash = std::string(Chat::ProtoHash),
                         .languageCode = ChatMessage::LanguageCode()},
       {this, answered}, Login::NotNeeded);
}

/// The answer to the login and its acknowledgement come in either order. What waits for them would
/// be lost on a connection that the server is about to refuse.
void ChatState::ReleaseMessages() { connection_->LoginComplete = isAccepted_ && LoginCompleted; }

void ChatState::OnInitResponse(const Chat::InitResponse& answer) {
  // It may come after the player has left.
  if (!connection_->GetClient().IsConnected()) return;
  if (answer.error != ConnectionError::NONE) return EndLogin(answer.error);
  // LoadLogin reads both without a check, so an answer that lacks either is treated as a server
  // error and ends the connection by the default case.
  if (!answer.player || !answer.chatSettings) return EndLogin(ConnectionError::SERVER_ERROR);
  LoadLogin(answer);
}

void ChatState::EndLogin(ConnectionError error) {
  switch (error) {
    case ConnectionError::ACCOUNT_NOT_FOUND:
      return connection_->ForceDisconnect(true);
    case ConnectionError::INVALID_AUTH:
      return connection_->AttemptReauthorization();
    case ConnectionError::BAD_VERSION:
      // From here on Connect returns at once, and OnUpdate leaves the connection alone as soon as
      // it is over.
      VersionIsOutdated = true;
      break;
    default:
      break;
  }
  connection_->ForceDisconnect(false);
}

// The order matters. The player is cached before LocalPlayer is taken from the cache, contacts
// come before the rooms that refer to them, and the unread messages are counted when both the
// rooms and LocalPlayer are there. LoginCompleted is set after the rooms, so that they aren't
// announced one by one as newly joined.
void ChatState::LoadLogin(const Chat::InitResponse& answer) {
  Settings = *answer.chatSettings;
  _onUpdateSettings();
  CachePlayer(*answer.player);
  LocalPlayer = Players[answer.player->playerId.value_or("")];
  SavedMessageIds = answer.savedMessageIds;
  _onSavedMessageIdsUpdated();
  MutePlayerIds = answer.mutedPlayerIds;
  _onPlayerMuteUpdate();
  CachePlayers(answer.players);
  for (const Chat::Room& room : answer.rooms) OnRoom(room);
  CountUnread();
  LoginCompleted = true;
  ReleaseMessages();
  // The player goes on where he was: what he is writing there is not meant for others.
  const std::string open = std::exchange(roomToReturnTo_, {});
  if (JoinedChatRooms.ContainsKey(open)) {
    ShowRoom(open);
  } else if (!open.empty()) {
    DiscardDraft();
  }
  _onLoginComplete();
}

/// The server may not know what the player has read, but it never tells too much.
void ChatState::CountUnread() {
  // What the player has said himself doesn't count as unread. LocalPlayer must be set by now.
  const auto isOthers = [this](const Ref<ChatMessage>& one) {
    return one->Message().playerId != LocalPlayer->Id();
  };
  // The exchange empties the saved counts, so that they are used for one login only. Rooms that
  // the player is no longer in are passed over.
  for (const auto& [id, read] : std::exchange(read_, {})) {
    const Ref<ChatRoom>* room = JoinedChatRooms.Find(id);
    if (!room) continue;
    // With 3 unread before and 2 messages of others since the last one known, the count becomes at
    // least 5. If the server says 7 it stays 7, and if it says 0 it is raised to 5.
    const auto come = int(std::ranges::count_if((*room)->After(read.last), isOthers));
    (*room)->UnreadMessageCount = std::max(*(*room)->UnreadMessageCount, read.unread + come);
  }
}

// Drops also what ClearLogin leaves for the next login: the openings, the room to return to, the
// read counts and the texts of the player.
void ChatState::ClearChatState() {
  openings_.clear();
  roomToReturnTo_.clear();
  read_.Clear();
  Draft = returned_ = "";
  unsaid_.Clear();
  arrived_.clear();
  ClearLogin();
}

/// The next one brings all of it anew. What the player has written and opened stays.
void ChatState::ClearLogin() {
  // Told first, while the old rooms and players can still be looked up.
  _onResetState();
  // The rooms are moved out, so JoinedChatRooms is already empty when _onCloseRoom is called for
  // each of them at the end, and the loop there doesn't run over a dictionary that a listener
  // could change.
  const Dictionary<std::string, Ref<ChatRoom>> rooms = std::exchange(JoinedChatRooms, {});
  LocalPlayer = nullptr;
  Players.Clear();
  queuedRoomMessages_.Clear();
  ActiveChatRoom = PinnedRoom = nullptr;
  Settings = std::nullopt;
  MutePlayerIds.clear();
  SavedMessageIds.clear();
  LoginCompleted = false;
  for (const auto& [roomId, room] : rooms) _onCloseRoom(roomId);
}

// What the server says.

DispatchTable ChatState::Receivers() {
  DispatchTable table(Chat::packets);
  // The type of the packet is deduced from the parameter of the handler, so naming the method is
  // enough to register it for the right packet.
  const auto on = [&]<class Message>(void (ChatState::*handle)(const Message&)) {
    table.On<Message>([this, handle](const auto& message) { (this->*handle)(*message); });
  };
  on(&ChatState::OnInitResponse);
  on(&ChatState::OnRoomData);
  on(&ChatState::OnNotifyMessage);
  on(&ChatState::OnNotifyJoinedRoom);
  on(&ChatState::OnNotifyLeftRoom);
  on(&ChatState::OnNotifyKickedFromRoom);
  on(&ChatState::OnNotifyDeleteRoom);
  on(&ChatState::OnNotifyJoinRoomRequest);
  on(&ChatState::OnNotifyPlayerRole);
  on(&ChatState::OnMutedPlayers);
  on(&ChatState::OnMessages);
  table.On<Chat::NotifyPlayerStatus>([this](const auto& seen) { CachePlayers(seen->player); });
  table.On<Chat::SearchRoomsResponse>([](const auto& found) { _onSearchRoomsResponse(*found); });
  table.On<Chat::SearchPlayersResponse>([this](const auto& found) {
    CachePlayers(found->results);
    _onSearchPlayersResponse(*found);
  });
  table.On<Chat::RequestSavedMessageResult>(
      [](const auto& saved) { _onRequestSavedMessageResult(saved->messages); });
  return table;
}

void ChatState::CachePlayers(const std::vector<Chat::Player>& players) {
  for (const Chat::Player& player : players) CachePlayer(player);
}

void ChatState::CachePlayer(const Chat::Player& player) {
  const std::string playerId = player.playerId.value_or("");
  // A known contact is changed in place, so that whoever holds it, such as LocalPlayer, sees the
  // new record too.
  const Ref<ChatContact>* known = Players.Find(playerId);
  known ? Ref(*known)->SetDefinition(player)
        : void(Players.Add(playerId, New<ChatContact>(player)));
}

void ChatState::OnRoomData(const Chat::RoomData& data) {
  // The players go first: until one is cached, GetPlayerName has only a substitute for his name.
  CachePlayers(data.players);
  OnRoom(*data.room);
}

void ChatState::OnRoom(const Chat::Room& record) {
  const Ref<ChatRoom>* known = JoinedChatRooms.Find(record.roomId.value_or(""));
  // A record of a joined room updates the same object, which keeps ActiveChatRoom and PinnedRoom
  // valid. Only an unknown one counts as joining.
  known ? Ref(*known)->UpdateDefinition(record) : OnJoinChatRoom(record);
  FinishOpenings();
}

void ChatState::OnJoinChatRoom(const Chat::Room& record) {
  const Ref<ChatRoom> room = JoinedChatRooms.Add(record.roomId.value_or(""), New<ChatRoom>(record));
  // The value stays what the record says; it goes through SetPinned because that keeps the rule of
  // one pinned room among those that players made.
  room->SetPinned(room->Pinned);
  // For the rooms that come with the login, _onLoginComplete speaks once at the end.
  if (LoginCompleted) _onChatRoomJoined(room);
  const std::vector<Chat::Message>* queued = queuedRoomMessages_.Find(room->Id);
  // The conditional yields a copy, so the loop doesn't depend on the dictionary's entry while
  // handlers run. A message that the record has brought already is skipped, or it would appear
  // twice.
  for (const Chat::Message& message : queued ? *queued : std::vector<Chat::Message>()) {
    if (!room->Holds(message)) room->OnNotifyMessage(message);
  }
  queuedRoomMessages_.Remove(room->Id);
}

// An empty name for the message means that a missing room is to be expected and isn't logged. The
// result is a Ref, so callers can go on using the room after RemoveRoom.
Ref<ChatRoom> ChatState::JoinedRoom(const std::optional<std::string>& roomId,
                                    std::string_view message) {
  if (const Ref<ChatRoom>* room = JoinedChatRooms.Find(roomId.value_or(""))) return *room;
  if (!message.empty()) {
    VNOutput::LogError(Format("Received a {0} for a room I'm not in", message));
  }
  return {};
}

void ChatState::OnNotifyMessage(const Chat::NotifyMessage& said) {
  if (const Ref<ChatRoom> room = JoinedRoom(said.roomId, "")) {
    room->OnNotifyMessage(*said.message);
  } else {
    // A message may come ahead of the record of its room. It waits here until OnJoinChatRoom hands
    // it over.
    queuedRoomMessages_[said.roomId.value_or("")].push_back(*said.message);
  }
  _onMessageReceived();
}

void ChatState::OnNotifyJoinedRoom(const Chat::NotifyJoinedRoom& joined) {
  const Ref<ChatRoom> room = JoinedRoom(joined.roomId, "OnRoomJoined");
  if (!room) return;
  CachePlayer(*joined.player);
  room->OnNotifyJoinedRoom(joined.player->playerId.value_or(""));
  // The one who has joined may be the other player of a conversation that is waiting to be opened.
  FinishOpenings();
}

void ChatState::OnNotifyLeftRoom(const Chat::NotifyLeftRoom& left) {
  const std::string playerId = left.playerId.value_or("");
  const bool isMe = LocalPlayer && LocalPlayer->Id() == playerId;
  // For the player himself a missing room is normal: DoLeaveRoomRequest may have removed it when
  // the acknowledgement came first.
  const Ref<ChatRoom> room = JoinedRoom(left.roomId, isMe ? "" : "NotifyLeftRoom");
  if (!room) return;
  room->OnNotifyLeftRoom(playerId);
  if (isMe) RemoveRoom(room->Id);
}

void ChatState::OnNotifyKickedFromRoom(const Chat::NotifyKickedFromRoom& kicked) {
  const Ref<ChatRoom> room = JoinedRoom(kicked.roomId, "");
  if (!room) return;
  RemoveRoom(room->Id);
  // The name can still be read, since the local Ref keeps the room after its removal.
  Tell({Strings::TOAST_CHAT_KICKED_FROM_ROOM, {*room->Name}});
}

void ChatState::OnNotifyDeleteRoom(const Chat::NotifyDeleteRoom& deleted) {
  const Ref<ChatRoom> room = JoinedRoom(deleted.roomId, "NotifyDeleteRoom");
  if (!room) return;
  // For the room a deletion is the same as the player leaving, so it is told before it is taken
  // out of the list.
  if (LocalPlayer) room->OnNotifyLeftRoom(LocalPlayer->Id());
  RemoveRoom(room->Id);
}

void ChatState::OnNotifyJoinRoomRequest(const Chat::NotifyJoinRoomRequest& request) {
  CachePlayers(request.player);
  const Ref<ChatRoom> room = JoinedRoom(request.roomId, "NotifyJoinRoomRequest");
  if (!room) return;
  // One notice can name several players, and the same answer applies to each of them.
  for (const std::string& playerId : request.playerId) {
    room->OnNotifyJoinRoomRequest(playerId, request.rejected);
  }
}

void ChatState::OnNotifyPlayerRole(const Chat::NotifyPlayerRole& change) {
  const Ref<ChatRoom> room = JoinedRoom(change.roomId, "NotifyPlayerRole");
  if (!room) return;
  CachePlayers(change.extraPlayers);
  room->OnNotifyPlayerRole(change);
}

void ChatState::OnMutedPlayers(const Chat::MutedPlayers& muted) {
  // The notice brings the whole list, so the old one is replaced and not added to. Only the IDs
  // are kept; the listeners get the full records.
  MutePlayerIds.clear();
  for (const Chat::Player& player : muted.mutedPlayers) {
    MutePlayerIds.push_back(player.playerId.value_or(""));
  }
  _onUpdateMuteList(muted.mutedPlayers);
}

void ChatState::OnMessages(const Chat::Messages& page) {
  if (const Ref<ChatRoom> room = JoinedRoom(page.roomId, "Messages")) room->OnMessages(page);
}

void ChatState::RemoveRoom(const std::string& roomId) {
  const std::string gone = roomId;  // it may be the room's own
  if (PinnedRoom && PinnedRoom->Id == gone) PinnedRoom = nullptr;
  if (ActiveChatRoom && ActiveChatRoom->Id == gone) {
    ActiveChatRoom = nullptr;
    DiscardDraft();
  }
  unsaid_.Remove(gone);
  JoinedChatRooms.Remove(gone);
  // Told last, when the room can't be found any more by any of the lookups.
  _onCloseRoom(gone);
}

/// Whom the player sees next shall not hear it.
void ChatState::DiscardDraft() {
  Draft = returned_ = "";
  _onDraftChanged();
}

void ChatState::Say(const ChatRoom& room, const std::string& text) {
  // Raised before Send, which may answer at once and lower it again. While it is above zero
  // ReturnUnsaid waits, so that lines refused one after another come back together.
  ++unanswered_;
  // Lines that were given back earlier are no longer a separate part of the draft once the player
  // has sent something.
  returned_ = "";
  const auto me = [this] { return LocalPlayer ? LocalPlayer->Id() : ""; };
  // The newest message, the text and the author are fixed at the moment of sending, because all
  // three may be different when the answer comes.
  const auto answered = [=, this, roomId = room.Id, last = LastIn(room), author = me()](
                            int, int status) {
    --unanswered_;
    TellIfRefused(status);
    // After a change of player the line isn't put back, for it isn't his.
    if (author != me()) return;
    // Searched even when the status is good, because the search marks the message as taken. If
    // "ok" is said twice and the second answer is lost, the first "ok" can't then pass for the
    // second.
    const bool hasArrived = FindArrived(
        roomId, last, [&](const ChatMessage& one) { return one.GetOriginalMessage() == text; });
    if (IsHandled(status) || (IsLost(status) && hasArrived)) return;
    // Refused or lost lines of a room are gathered in the order of their answers: "a" and then "b"
    // become "a b".
    unsaid_[roomId] = Joined(unsaid_[roomId], text);
  };
  Send(Chat::SendMessage{.roomId = room.Id, .message = text}, {this, answered});
}

void ChatState::ShareBookmark(const ChatRoom& room, const Chat::ChatBookmark& bookmark) {
  // The search starts after the message that was newest at sending, so an earlier share of the
  // same bookmark isn't taken for this one.
  const auto hasArrived = [=, this, roomId = room.Id, last = LastIn(room)] {
    return FindArrived(roomId, last,
                       [&](const ChatMessage& one) { return one.Message().bookmark == bookmark; });
  };
  Ask(Chat::SendBookmarkMessage{.roomId = room.Id, .bookmark = bookmark}, {}, {this, hasArrived});
}

/// What the player has said after that message. He may say the same twice: each is found once.
template <class IsIt>
bool ChatState::FindArrived(const std::string& roomId, std::string_view after, const IsIt& isIt) {
  const Ref<ChatRoom>* room = JoinedChatRooms.Find(roomId);
  if (!room || !LocalPlayer) return false;
  // The insertion stands last in the condition, so only a message that fits is marked. One that is
  // marked already fails there, and the search goes on to the next.
  return std::ranges::any_of((*room)->After(after), [&](const Ref<ChatMessage>& one) {
    return one->Message().playerId == LocalPlayer->Id() && isIt(*one) &&
           arrived_.insert(std::string(one->Id())).second;
  });
}

/// All at once, so that they stay in their order.
void ChatState::ReturnUnsaid() {
  if (unanswered_ > 0 || !ActiveChatRoom) return;
  const std::string* unsaid = unsaid_.Find(ActiveChatRoom->Id);
  if (!unsaid) return;
  // Remembered apart from the draft, so that LeaveReturnedBehind can separate them again. With
  // "hello" unsaid and "wor" being written, the draft becomes "hello wor" and returned_ is
  // "hello".
  returned_ = *unsaid;
  Draft = Joined(returned_, Draft);
  unsaid_.Remove(ActiveChatRoom->Id);
  _onDraftChanged();
}

/// Who turns to another room takes along only what he is writing.
void ChatState::LeaveReturnedBehind() {
  const std::string lines = std::exchange(returned_, ""), draft = Draft;
  // Once the player has changed the returned lines, they can't be told from his own writing, and
  // the whole draft goes along with him.
  if (lines.empty() || !draft.starts_with(lines)) return;
  // Put in front of what has been refused since, as these lines are older. From "hello wor" the
  // room keeps "hello", and the draft is "wor" after the joining space is trimmed.
  unsaid_[ActiveChatRoom->Id] = Joined(lines, unsaid_[ActiveChatRoom->Id]);
  Draft = std::string(Trim(std::string_view(draft).substr(lines.size())));
  _onDraftChanged();
}

// Rooms.

void ChatState::ShowRoom(const std::string& roomId) {
  const Ref<ChatRoom>* room = JoinedChatRooms.Find(roomId);
  if (!room) return VNOutput::LogError("Unable to show the chat room, unknown roomID");
  // This must run before ActiveChatRoom changes, since it stores the lines under the room that is
  // being left. Showing the same room again moves nothing.
  if (ActiveChatRoom && ActiveChatRoom != *room) LeaveReturnedBehind();
  ActiveChatRoom = *room;
  roomToReturnTo_.clear();  // the player has gone on
  ActiveChatRoom->UnreadMessageCount = 0;
  _onShowRoom();
}

void ChatState::DoJoinRoomRequest(const std::string& roomId, const Callback<void(int)>& answered) {
  // No request is sent here, so answered isn't called.
  if (JoinedChatRooms.ContainsKey(roomId)) return ShowRoom(roomId);
  const auto acknowledged = [=, this](int messageId, int status) {
    // A request that was cut off is made again from the start, which also covers the case that the
    // room has been joined meanwhile.
    if (IsCutOff(messageId, status)) return DoJoinRoomRequest(roomId, answered);
    const auto isJoined = [=, this] { return JoinedChatRooms.ContainsKey(roomId); };
    const auto show = [=, this] {
      if (isJoined()) ShowRoom(roomId);
    };
    // The acknowledgement may come before the record of the room, so showing it is tied to
    // isJoined. The caller gets the status without waiting for that.
    if (IsHandled(status)) CoroutineUtils::OnceTold({this, show}, {this, isJoined});
    answered(status);
  };
  Send(Chat::JoinRoom{.roomId = roomId}, {this, acknowledged});
}

void ChatState::DoLeaveRoomRequest(const std::string& roomId) {
  Ask(Chat::LeaveRoom{.roomId = roomId},
      {this,
       [=, this] {
         // The server may have told of it already.
         if (JoinedChatRooms.ContainsKey(roomId)) RemoveRoom(roomId);
       }},
      {this, [=, this] { return !JoinedChatRooms.ContainsKey(roomId); }});
}

void ChatState::TogglePinRoom(const std::string& roomId) {
  const Ref<ChatRoom>* room = JoinedChatRooms.Find(roomId);
  if (!room) return VNOutput::LogError("tried to toggle pin on a room I don't know about");
  const bool pins = !*(*room)->Pinned;
  // Every new record of the room is read with this list.
  if (LocalPlayer) {
    std::vector<std::string>& pinned = LocalPlayer->Player.pinnedRoomIds;
    // Removed in both cases before it is added, so the ID stands in the list once at most.
    std::erase(pinned, roomId);
    if (pins) pinned.push_back(roomId);
  }
  Ref(*room)->SetPinned(pins);
}

// Null where there is none. A conversation in which the other player has no role any more isn't
// found either, so ShowPrivateMessage asks the server for it.
Ref<ChatRoom> ChatState::ConversationWith(const std::string& playerId) const {
  for (const auto& [roomId, room] : JoinedChatRooms) {
    const bool isPrivate = room->ChatType == ChatRoom::ChatRoomType::PrivateMessage;
    if (isPrivate && room->PlayerRoles.ContainsKey(playerId)) return room;
  }
  return {};
}

void ChatState::ShowPrivateMessage(const std::string& playerId,
                                   const Callback<void(bool)>& finished) {
  // He is in all of his conversations.
  if (LocalPlayer && LocalPlayer->Id() == playerId) return finished(false);
  // Noted before the lookup, so that an existing conversation and one still to come both end in
  // FinishOpening, which closes the page open now and calls finished.
  openings_.push_back({playerId, DialogSystem::CurrentlyOpenPage(), finished});
  if (ConversationWith(playerId)) return FinishOpening(playerId, true);
  RequestConversation(playerId);
}

void ChatState::RequestConversation(const std::string& playerId) {
  const auto answered = [=, this](int messageId, int status) {
    if (IsCutOff(messageId, status)) return RequestConversation(playerId);
    // A good status finishes nothing yet: the opening waits until OnRoom or OnNotifyJoinedRoom
    // brings the conversation.
    if (!IsHandled(status)) FinishOpening(playerId, false);
  };
  Send(Chat::SendPrivateMessage{.playerId = playerId}, {this, answered});
}

/// Also of those whom the server has brought back to the room that they had left.
void ChatState::FinishOpenings() {
  const auto isThere = [this](const Opening& one) { return bool(ConversationWith(one.playerId)); };
  const auto opening = std::ranges::find_if(openings_, isThere);
  // The ID is copied because FinishOpening erases the very entry that holds it.
  if (opening != openings_.end()) FinishOpening(std::string(opening->playerId), true);
}

void ChatState::FinishOpening(const std::string& playerId, bool isOpen) {
  const auto isOther = [&](const Opening& one) { return one.playerId != playerId; };
  // Gathers all openings for this player at the end, in their order: for A, B, A and the player A
  // the list becomes B, A, A, and the last two are cut off. They leave the list before anything is
  // called, since ShowRoom or a callback may start another opening.
  const auto first = std::ranges::stable_partition(openings_, isOther).begin();
  const std::vector<Opening> finished(first, openings_.end());
  openings_.erase(first, openings_.end());
  if (finished.empty()) return;
  if (isOpen) {
    // Whoever passes true must have made sure that the conversation is there.
    ShowRoom(ConversationWith(playerId)->Id);
    // Of several requests the latest one decides which page is closed. The default value stands
    // for no page.
    const GuiPageIdentifier dialog = finished.back().dialog;
    if (dialog != GuiPageIdentifier()) DialogSystem::CloseCurrentPage(dialog);
  }
  for (const Opening& opening : finished) opening.finished(isOpen);
}

// Compares the server's name for the room, not the one that players see. Null if no room fits.
Ref<ChatRoom> ChatState::GetRoomByName(std::string_view name) const {
  for (const auto& [roomId, room] : JoinedChatRooms) {
    if (room->ServerName == name) return room;
  }
  return {};
}

// Rooms bound to a world or an alliance need the player to belong to the same one; for every other
// scope the answer is true. Without a login or an alliance, the bound ones give false.
bool ChatState::ValidateLocalPlayerForExistingChatRoomScope(const ChatRoom& room) const {
  if (room.Scope == RoomScope::THARNUM) {
    return LocalPlayer && LocalPlayer->Player.tharnumId == room.TharnumId;
  }
  if (room.Scope != RoomScope::ALLIANCE) return true;
  const Ref<AllianceMember>& member = AllianceState::me;
  return member && member->Alliance() && member->Alliance()->AllianceId == room.AllianceId;
}

bool ChatState::ValidateContactForNewLocalChatRoomScope(const ChatContact& contact,
                                                        RoomScope scope) const {
  if (scope == RoomScope::THARNUM) {
    return LocalPlayer && LocalPlayer->Player.tharnumId == contact.Player.tharnumId;
  }
  if (scope != RoomScope::ALLIANCE) return true;
  // Here the contact himself must be a member of the player's alliance, looked up by his ID in the
  // world and not by that of the chat.
  const Ref<AllianceMember>& member = AllianceState::me;
  return member && member->Alliance() &&
         member->Alliance()->GetMember(contact.Player.tharnumPlayerId);
}

// Players and their messages.

std::string ChatState::GetPlayerName(const std::string& playerId,
                                     const std::string& otherwise) const {
  if (const Ref<ChatContact>* known = Players.Find(playerId)) return (*known)->Name();
  // The number is computed from the ID, so a player who isn't cached keeps the same guest name
  // each time.
  return otherwise.empty() ? Format("Guest{0}", CRCUtils::GenerateInt(playerId)) : otherwise;
}

void ChatState::OnPlayerRenamed(const Chat::Player& player) {
  const std::string playerId = player.playerId.value_or("");
  for (const auto& [roomId, room] : JoinedChatRooms) {
    for (const Ref<ChatMessage>& message : room->Messages) {
      const Chat::Message& record = message->Message();
      // A message that carries no name is left without one.
      if (record.playerId != playerId || record.playerName.empty()) continue;
      message->SetPlayerName(player.playerName.value_or(""));
    }
    // Such a room takes its name from the other player, so it has to be worked out anew.
    const bool isPrivate = room->Type == Chat::RoomType::PRIVATE_MESSAGE;
    if (isPrivate && room->PlayerRoles.ContainsKey(playerId)) room->RefreshRoomNameAndType();
  }
}

// Kicking, unbanning and changing a role alter nothing here by themselves. The rooms change when
// the server's notices come in.
void ChatState::KickPlayer(const std::string& roomId, const std::string& playerId, bool applyBan) {
  Ask(Chat::KickPlayer{.targetPlayerId = playerId, .roomId = roomId, .applyBan = applyBan});
}
void ChatState::UnbanPlayer(const std::string& roomId, const std::string& playerId) {
  Ask(Chat::UnbanPlayer{.targetPlayerId = playerId, .roomId = roomId});
}
void ChatState::RequestChangePlayerRole(const ChatRoomContact& member, Chat::PlayerRole role) {
  Ask(Chat::RequestPlayerRoleChange{
      .playerId = member.Contact->Id(), .roomId = member.RoomId, .newRole = role});
}

void ChatState::MutePlayer(const std::string& playerId, const std::string& name, bool unmute) {
  Ask(Chat::MutePlayer{.playerId = playerId, .unmute = unmute},
      {this,
       [=, this] {
         if (!unmute) Tell({Strings::TOAST_PLAYER_IGNORED, {name}});
         // True when the list already says what was asked: for a mute (unmute is false) the player
         // is in it, for an unmute he isn't. This keeps an ID from being added twice.
         if (IsPlayerMuted(playerId) != unmute) return;
         unmute ? void(RemoveOne(MutePlayerIds, playerId)) : MutePlayerIds.push_back(playerId);
         _onPlayerMuteUpdate();
       }},
      {this, [=, this] { return IsPlayerMuted(playerId) != unmute; }});
}

bool ChatState::IsPlayerMuted(const std::string& playerId) const {
  return Contains(MutePlayerIds, playerId);
}

void ChatState::SaveMessage(const std::string& messageId) {
  Ask(Chat::SaveMessage{.savedMessageId = messageId},
      {this,
       [=, this] {
         Tell(Strings::TOAST_MESSAGE_SAVED);
         SavedMessageIds.push_back(messageId);
         _onSavedMessageIdsUpdated();
       }},
      {this, [=, this] { return Contains(SavedMessageIds, messageId); }});
}

void ChatState::RemoveSavedMessage(const std::string& messageId) {
  Ask(Chat::RemoveSavedMessage{.savedMessageId = messageId},
      {this,
       [=, this] {
         // If the ID has gone from the list meanwhile, for example through a new login, there is
         // nothing to tell.
         if (!RemoveOne(SavedMessageIds, messageId)) return;
         Tell(Strings::TOAST_SAVED_MESSAGE_DELETED);
         _onSavedMessageIdsUpdated();
       }},
      {this, [=, this] { return !Contains(SavedMessageIds, messageId); }});
}
