#pragma once

#include <optional>
#include <unordered_set>

#include "core/MonoSingleton.h"
#include "model/chat/ChatRoom.h"
#include "net/ServerConnection.h"

enum class GuiPageIdentifier : std::int32_t;

/// The chat: its own connection, who is there, and the rooms that the player is in. Each new
/// connection begins with a login that brings everything anew.
class ChatState : public MonoSingleton<ChatState> {
 public:
  using Login = ServerConnection::Login;

  /// Missing while there is no chat.
  static Handle<ServerConnection> Connection();
  static Global<std::string> LastUsedServerURL;
  /// The message goes out once the player is logged in to the chat, unless it is a part of that.
  /// Where the chat has ended, it is tried once more.
  static void Send(Packet packet, AckHandler acknowledged = {}, Login login = Login::Needed);
  /// Sends what the player wants and calls `done` once that has happened. He is told when it is
  /// refused, or lost with the line; not of the latter where it `hasHappened` all the same.
  static void Ask(Packet request, const Callback<void()>& done = {},
                  const Callback<bool()>& hasHappened = {});
  /// For those who learn the status themselves.
  static void TellIfRefused(int status);

  // What the login brings.
  Ref<ChatContact> LocalPlayer;                       ///< none before it
  Dictionary<std::string, Ref<ChatContact>> Players;  ///< by their ids in the chat
  Dictionary<std::string, Ref<ChatRoom>> JoinedChatRooms;
  std::vector<std::string> MutePlayerIds, SavedMessageIds;
  bool LoginCompleted = false;
  /// The server speaks another schema: nothing comes from it until the program is renewed.
  bool VersionIsOutdated = false;

  static Global<Ref<ChatRoom>> ActiveChatRoom;  ///< that the player looks at
  static Global<Ref<ChatRoom>> PinnedRoom;      ///< of those that players made
  /// What he has begun to write. It goes with him to other rooms, but not out of one that closes.
  static Global<std::string> Draft;
  /// How long what players enter may be; nothing before the login.
  static Global<std::optional<Chat::ChatSettings>> Settings;

  static Global<Event<>> _onUpdateSettings, _onLoginComplete;
  /// The connection has ended for good.
  static Global<Event<>> _onDisconnected;
  /// All that is known of the chat is about to be forgotten.
  static Global<Event<>> _onResetState;
  static Global<Event<const Ref<ChatRoom>&>> _onChatRoomJoined;  ///< not for those of the login
  static Global<Event<const std::string&>> _onCloseRoom;         ///< with the room's id
  static Global<Event<>> _onShowRoom;
  static Global<Event<>> _onDraftChanged;  ///< by the chat, not by him
  static Global<Event<>> _onMessageReceived;
  static Global<Event<const Chat::SearchRoomsResponse&>> _onSearchRoomsResponse;
  static Global<Event<const Chat::SearchPlayersResponse&>> _onSearchPlayersResponse;
  static Global<Event<>> _onPlayerMuteUpdate, _onSavedMessageIdsUpdated;
  static Global<Event<const std::vector<Chat::Player>&>> _onUpdateMuteList;
  static Global<Event<const std::vector<Chat::Message>&>> _onRequestSavedMessageResult;

  /// To the server that the game's settings name, unless there is none. What waits to be sent stays
  /// while the connection is being renewed.
  void Connect();
  /// Forgets who the player was and what was said to him.
  void ClearChatState();

  // Rooms.
  void ShowRoom(const std::string& roomId);
  /// What does not arrive is his to send again: it comes before his draft, once he is in that room.
  void Say(const ChatRoom& room, const std::string& text);
  /// Enters it, or asks to; `answered` hears the status of that. A room that the player is in is
  /// only shown.
  void DoJoinRoomRequest(const std::string& roomId, const Callback<void(int)>& answered);
  void DoLeaveRoomRequest(const std::string& roomId);
  void TogglePinRoom(const std::string& roomId);
  /// The player's conversation with somebody, who is named by his id in the chat. It closes the
  /// dialog that it was asked for in.
  void ShowPrivateMessage(const std::string& playerId, const Callback<void(bool)>& finished = {});
  /// By the name that was given to it.
  Ref<ChatRoom> GetRoomByName(std::string_view name) const;

  // Players, by their ids in the chat.
  std::string GetPlayerName(const std::string& playerId, const std::string& otherwise) const;
  void KickPlayer(const std::string& roomId, const std::string& playerId, bool applyBan);
  void UnbanPlayer(const std::string& roomId, const std::string& playerId);
  void RequestChangePlayerRole(const ChatRoomContact& member, Chat::PlayerRole role);
  void MutePlayer(const std::string& playerId, const std::string& name, bool unmute);
  bool IsPlayerMuted(const std::string& playerId) const;
  /// Puts his new name on all that he has said.
  void OnPlayerRenamed(const Chat::Player& player);

  void SaveMessage(const std::string& messageId);
  void RemoveSavedMessage(const std::string& messageId);

  /// Whether the player still belongs to those for whom the room is.
  bool ValidateLocalPlayerForExistingChatRoomScope(const ChatRoom& room) const;
  /// Whether somebody may be put into a new room of the local player.
  bool ValidateContactForNewLocalChatRoomScope(const ChatContact& contact,
                                               Chat::RoomScope scope) const;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnUpdate() override;
  void OnPause(bool paused) override { connection_->OnPause(paused); }

 private:
  bool IsAlreadyConnected() const;
  DispatchTable Receivers();
  void ProvideFacts();
  void OnSocketOpen();
  void OnInitResponse(const Chat::InitResponse& answer);
  void ReleaseMessages();
  void EndLogin(Chat::ConnectionError error);
  void ClearLogin();
  void LoadLogin(const Chat::InitResponse& answer);
  void CountUnread();

  void OnRoomData(const Chat::RoomData& data);
  void OnNotifyMessage(const Chat::NotifyMessage& said);
  void OnNotifyJoinedRoom(const Chat::NotifyJoinedRoom& joined);
  void OnNotifyLeftRoom(const Chat::NotifyLeftRoom& left);
  void OnNotifyKickedFromRoom(const Chat::NotifyKickedFromRoom& kicked);
  void OnNotifyDeleteRoom(const Chat::NotifyDeleteRoom& deleted);
  void OnNotifyJoinRoomRequest(const Chat::NotifyJoinRoomRequest& request);
  void OnNotifyPlayerRole(const Chat::NotifyPlayerRole& change);
  void OnMutedPlayers(const Chat::MutedPlayers& muted);
  void OnMessages(const Chat::Messages& page);

  void CachePlayers(const std::vector<Chat::Player>& players);
  void CachePlayer(const Chat::Player& player);
  void OnRoom(const Chat::Room& record);
  void OnJoinChatRoom(const Chat::Room& record);
  void RemoveRoom(const std::string& roomId);
  void DiscardDraft();
  void ShareBookmark(const ChatRoom& room, const Chat::ChatBookmark& bookmark);
  template <class IsIt>
  bool FindArrived(const std::string& roomId, std::string_view after, const IsIt& isIt);
  void ReturnUnsaid();
  void LeaveReturnedBehind();
  /// The room, or none and a line in the log: the server speaks of one that the player is not in.
  Ref<ChatRoom> JoinedRoom(const std::optional<std::string>& roomId, std::string_view message);
  Ref<ChatRoom> ConversationWith(const std::string& playerId) const;
  void RequestConversation(const std::string& playerId);
  void FinishOpenings();
  void FinishOpening(const std::string& playerId, bool isOpen);

  /// A conversation that the server is to open.
  struct Opening {
    std::string playerId;
    GuiPageIdentifier dialog;
    Callback<void(bool)> finished;
  };

  /// How far the player had read a room when the line broke.
  struct Read {
    std::string last;  // the id of the message that had come last
    int unread;
  };

  std::unique_ptr<ServerConnection> connection_;
  bool isAccepted_ = false;  // this connection's login
  Dictionary<std::string, std::vector<Chat::Message>> queuedRoomMessages_;  // of rooms to come
  int unanswered_ = 0;                           // of what the player has said
  Dictionary<std::string, std::string> unsaid_;  // by room, until he is there
  std::string returned_;                         // of that, with which his draft begins
  std::unordered_set<std::string> arrived_;      // the ids of his lines that are accounted for
  std::vector<Opening> openings_;
  std::string roomToReturnTo_;          // after the next login
  Dictionary<std::string, Read> read_;  // by room, until then
};
