#pragma once

#include <memory>
#include <span>

#include "engine/language/Dictionary.h"
#include "engine/objects/Bindable.h"
#include "model/chat/ChatContact.h"
#include "model/chat/ChatMessage.h"

/// A room of the chat: one that the player is in, or one that he has found.
class ChatRoom : public Trackable, public std::enable_shared_from_this<ChatRoom> {
 public:
  enum class ChatRoomType {
    Tharnum,  // where everybody of the world talks
    Alliance,
    Room,  // made by players
    PrivateMessage
  };
  using Members = std::vector<ChatRoomContact>;

  explicit ChatRoom(const Chat::Room& record);

  std::string Id;
  Bindable<std::string> Name;  ///< as players see it
  std::string ServerName;
  Chat::RoomType Type{};
  Chat::RoomScope Scope{};
  Chat::RoomAccess Access{};
  std::string AllianceId, TharnumId;
  ChatRoomType ChatType{};
  std::string WelcomeMessageString;
  std::vector<Ref<ChatMessage>> Messages;  ///< the oldest first
  bool EndOfChatHistory = false;           ///< there is nothing older
  DateTime LastMessageReceivedAt;
  Bindable<int> UnreadMessageCount;
  Bindable<bool> Pinned;

  // Who is in it. Who wants to enter and who is banned is known to those who decide about it.
  Dictionary<std::string, Chat::PlayerRole> PlayerRoles;
  Members PlayersInRoom, RequestedPlayers, BannedPlayers;
  /// VIEWER for who is not in it.
  Chat::PlayerRole LocalPlayerRole() const;

  Event<const Ref<ChatMessage>&> _onNewMessage;
  Event<> _onLoadMessages;  ///< others than the newest are new
  Event<> _onRolesChange;
  /// The player is not in it any more, or the chat begins anew.
  Event<> _onLeaveRoom;

  bool LocalPlayerJoined() const;
  bool CanBeLeft() const { return Type != Chat::RoomType::STREAM; }

  void UpdateDefinition(const Chat::Room& record);
  void RefreshRoomNameAndType();
  /// Of the rooms that players made, one is pinned at a time.
  void SetPinned(bool pin);

  // What the server tells of it.
  void OnNotifyMessage(const Chat::Message& record);
  bool Holds(const Chat::Message& message) const;
  /// What was said after that message; all that is known where it isn't there.
  std::span<const Ref<ChatMessage>> After(std::string_view messageId) const;
  void OnMessages(const Chat::Messages& page);
  void OnNotifyJoinedRoom(const std::string& playerId);
  void OnNotifyLeftRoom(const std::string& playerId);
  void OnNotifyJoinRoomRequest(const std::string& playerId, bool rejected);
  void OnNotifyPlayerRole(const Chat::NotifyPlayerRole& change);

  /// In the order of the chat: by their kind, the pinned ones first, then the newest message.
  static int Compare(const ChatRoom& a, const ChatRoom& b);

 private:
  std::string NameOfOther() const;
  std::string NameOfFormerOther() const;
  void RefreshPlayersAndRequests();
};
