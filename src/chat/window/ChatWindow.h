#pragma once

#include "model/chat/ChatState.h"
#include "model/player/SavedPlayerIds.h"

class ChatRoomView;
class InputField;

/// The chat as the player sees it: the rooms that he is in, the one that he looks at, and the line
/// that he writes. There are several, large and small; they show the same.
class ChatWindow : public Component {
 public:
  Bindable<Ref<ChatRoom>> ActiveChatRoom;
  Bindable<std::vector<Ref<ChatRoom>>> SortedRooms;
  Bindable<bool> ShowMenu;  ///< who is in the room, and what can be done with it
  Bindable<bool> TogglePinInteractable;
  Bindable<std::string> TotalUnreadMessagesString;
  Bindable<bool> HasUnreadMessages;
  /// What is written waits while the connection is being made. Once that has ended, the player can
  /// try again, unless he needs a newer program.
  Bindable<bool> IsChatThere, IsChatAway, IsChatVersionOutdated;
  Bindable<bool> CanWrite;  ///< in the room that is open, if there is one

  // What the scene sets.
  /// Of all others the player sees only the one that is open. Whoever has no name yet is asked for
  /// one when he opens such a window, and by the others as soon as he sees them.
  bool onlyShowPinnedRooms = false;
  Handle<InputField> messageField;

  // What buttons do.
  void SendChatMessage();
  void ShareBookmark();
  void NextRoom();
  void PrevRoom();
  void TogglePinRoom();
  void ToggleMenuList() { ShowMenu = !ShowMenu; }
  void Connect();
  /// The small chat over the map is opened or closed.
  void OnOpenChatWindow(bool isExpanded);

  static Global<bool> ExpandingChatOpen;
  static Global<Event<bool>> OnExpandingChatOpened;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override { ExpandingChatOpen = false; }

 private:
  void OnLoginComplete();
  void OnCloseRoom();
  void OnShowRoom();
  void ShowRooms();
  void ShowPreferredRoom();
  void ShowState();
  void ShowNeighbour(int step);
  void CheckForHeroRenamePrompt();
};
