#pragma once

#include "engine/objects/SceneEvent.h"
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
  Bindable<int> MessageSizeLimit;  ///< in 16-bit units; 0: none
  Bindable<std::string> TotalUnreadMessagesString;
  Bindable<bool> HasUnreadMessages, HasPinnedRoom, HasAllianceRoom;
  /// Neither is the case while the connection is being made.
  Bindable<bool> ChatConnected, IsChatVersionOutdated;

  // What the scene sets.
  bool onlyShowPinnedRooms = false;
  /// Who has no name yet is asked for one as soon as he sees the chat, not only when he opens it.
  bool promptsForName = true;
  Handle<InputField> messageField;
  SceneEvent<> OnTharnumRoomShown;

  // What buttons do.
  void SendChatMessage();
  void ShareBookmark();
  void NextRoom();
  void PrevRoom();
  void TogglePinRoom();
  void ToggleMenuList() { ShowMenu = !ShowMenu; }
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
