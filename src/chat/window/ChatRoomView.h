#pragma once

#include <optional>

#include "chat/Ear.h"
#include "model/chat/ChatState.h"
#include "ui/lists/DynamicListView.h"

/// A room of the chat: as a tab, with all that was said in it, or with who is in it. The scene says
/// which of these it shows.
class ChatRoomView : public ItemView<Ref<ChatRoom>> {
 public:
  using Messages = std::vector<Ref<ChatMessage>>;

  Bindable<std::string> RoomId;
  Bindable<bool> IsEnteredById;        ///< by others, too
  Bindable<std::string> Name, Detail;  ///< what kind of room it is, or how his partner is
  Bindable<std::string> WelcomeMessage;
  Bindable<bool> HasWelcomeMessage;
  Bindable<bool> IsAllianceRoom, IsTharnumRoom, IsPlayersRoom, IsConversation;
  Bindable<std::string> PartnerId;  ///< of a conversation, by his id in the game
  Bindable<bool> IsPinnedRoom, IsActive;
  Bindable<bool> HasUnreadMessages;
  Bindable<std::string> UnreadMessageString;

  // The player's place in it.
  Bindable<bool> Joined, RequestedToJoin, CanJoin;
  Bindable<bool> CanAskToJoin;  ///< those who run the room decide
  Bindable<bool> ShowDeleteRoomButton, ShowDetailsButton, ShowPinButton, ShowLeaveButton;

  Bindable<Messages> ChatMessages, MiniChatMessages;  ///< the newest last
  Bindable<bool> EndOfChatHistory, LoadingChatHistory;
  Bindable<ChatRoom::Members> ParticipatingPlayers, RequestedPlayers, BannedPlayers;
  Bindable<bool> HasPendingRequests, HasBannedPlayers;

  // What the scene sets.
  bool populateChatMessages = false;
  bool populatePlayerRoles = false;
  int populateMiniChatLines = 0;

  void Refresh() override;

  // What buttons do.
  void ShowRoom();
  void JoinRoom();
  void LeaveRoom();
  void RequestDeleteRoom();
  void BookmarkChatRoom();
  /// Asks for what was said before.
  void LoadMessages();

  /// "99+" for all that nobody counts; empty for none.
  static std::string UnreadText(int count);

 protected:
  void OnItemChanged() override;
  void OnEnable() override;

 private:
  void OnLoadMessages();
  void Clear();
  void ShowKind();
  void ShowRights();
  void ShowMessages();
  void ShowMembers();
  void ShowUnread();
  void ShowPins();

  std::optional<Ear> ear_;
  std::optional<Ear> partnerEar_;  // of a conversation
};

/// Leaves out rooms of worlds and alliances that the player does not belong to any more.
class ChatRoomDynamicListView : public DynamicListView<ChatRoomView> {
 public:
  bool restrictByRoomScope = false;

 protected:
  bool IncludeItem(const Ref<ChatRoom>& room) override;
};
