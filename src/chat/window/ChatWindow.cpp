/*
 * Drives a chat window: it lists the joined rooms, follows the room that is open, sends what is
 * written and shows the state of the connection. The open room is kept in ChatState and shared by
 * all windows. Choosing a room therefore goes through ChatState::ShowRoom, and a window takes it
 * over in OnShowRoom when _onShowRoom is raised. ShowRooms rebuilds the list and the unread total,
 * and has to run before ShowPreferredRoom, which picks from that list.
 */
#include "chat/window/ChatWindow.h"

#include "chat/dialogs/TextLength.h"
#include "chat/window/ChatRoomView.h"
#include "engine/language/StableSort.h"
#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "model/map/BookmarkPageParameters.h"
#include "model/player/PlayerState.h"
#include "net/AckStatus.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/TypePageParameters.h"

MEMBERS(ChatWindow, ActiveChatRoom, SortedRooms, ShowMenu, TogglePinInteractable,
        TotalUnreadMessagesString, HasUnreadMessages, IsChatThere, IsChatAway,
        IsChatVersionOutdated, CanWrite, onlyShowPinnedRooms, messageField, SendChatMessage,
        ShareBookmark, NextRoom, PrevRoom, TogglePinRoom, ToggleMenuList, Connect, OnOpenChatWindow)

using ChatRoomType = ChatRoom::ChatRoomType;

Global<bool> ChatWindow::ExpandingChatOpen;
Global<Event<bool>> ChatWindow::OnExpandingChatOpened;

namespace {

/// Who has been asked for a name. One list for all windows.
SavedPlayerIds& Prompted() {
  static Global<std::shared_ptr<SavedPlayerIds>> prompted;
  // Made at the first call, which OnCreate sees to, and shared from then on.
  if (!prompted) prompted = std::make_shared<SavedPlayerIds>("chat_window_player_access");
  return *prompted;
}

}  // namespace

void ChatWindow::OnCreate() {
  Prompted();
  ChatState::_onCloseRoom += {this, &ChatWindow::OnCloseRoom};
  ChatState::_onMessageReceived += {this, &ChatWindow::ShowRooms};
  ChatState::_onLoginComplete += {this, &ChatWindow::OnLoginComplete};
  ChatState::_onChatRoomJoined += {this, &ChatWindow::ShowRooms};
  ChatState::_onDisconnected += {this, &ChatWindow::ShowState};
  ChatState::_onUpdateSettings += {this, &ChatWindow::ShowState};
  // CanWrite depends on the open room as well as on the connection, so a change of room has to
  // renew it.
  ActiveChatRoom.Changed += {this, &ChatWindow::ShowState};
}

void ChatWindow::OnEnable() {
  ExpandingChatOpen = false;
  Connect();
  // Connect has already shown the chat as away in this case; everything below needs the state.
  if (!ChatState::Instance) return;
  Listen(ChatState::_onShowRoom, &ChatWindow::OnShowRoom);
  ShowRooms();
  // What the player has begun to write is meant for the room that is open.
  ChatState::ActiveChatRoom ? OnShowRoom() : ShowPreferredRoom();
  if (!onlyShowPinnedRooms) CheckForHeroRenamePrompt();
}

void ChatWindow::Connect() {
  if (ChatState::Instance) ChatState::Instance->Connect();
  ShowState();
}

/// Of the connection, and what it allows.
void ChatWindow::ShowState() {
  const Handle<ChatState>& state = ChatState::Instance;
  // Without a state the connection is not asked for and counts as over. Of the three flags below
  // exactly one is true: an outdated version hides both others, and otherwise isOver decides
  // between away and there.
  const bool isOver = !state || ChatState::Connection()->IsOver();
  IsChatVersionOutdated = state && state->VersionIsOutdated;
  IsChatAway = isOver && !IsChatVersionOutdated;
  IsChatThere = !isOver && !IsChatVersionOutdated;
  CanWrite = IsChatThere && *ActiveChatRoom;
}

void ChatWindow::OnLoginComplete() {
  ShowState();
  ShowRooms();
  if (ChatState::ActiveChatRoom) return OnShowRoom();  // the one that stood open
  // Emptied first, since ShowPreferredRoom may find no room at all, and the one from before the
  // login would then stay on the screen.
  ActiveChatRoom = Ref<ChatRoom>();
  ShowPreferredRoom();
}

void ChatWindow::OnCloseRoom() {
  // When the chat begins anew, the room stays on the screen until the login has brought it back.
  if (!ChatState::Instance->LoginCompleted) return;
  ShowRooms();
  // Where he looks only the chat knows: a window that is not seen has stayed behind.
  if (ChatState::ActiveChatRoom) return;
  ActiveChatRoom = Ref<ChatRoom>();
  ShowPreferredRoom();
}

// Needs an open room, which is why OnEnable and OnLoginComplete look for one before they call
// this.
void ChatWindow::OnShowRoom() {
  const Ref<ChatRoom> room = ChatState::ActiveChatRoom;
  ActiveChatRoom = room;
  TogglePinInteractable = room->CanBeLeft();
  ShowMenu = false;
  ShowRooms();
}

void ChatWindow::ShowRooms() {
  std::vector<Ref<ChatRoom>> rooms;
  int unread = 0;
  for (const auto& [id, room] : ChatState::Instance->JoinedChatRooms) {
    if (!onlyShowPinnedRooms || room->Pinned) rooms.push_back(room);
    // Counts rooms that the list leaves out, too. In a window for pinned rooms, 3 unread messages
    // in a pinned room and 5 in another give a list of one room and a total of 8.
    unread += room->UnreadMessageCount;
  }
  StableSort(rooms, [](const auto& a, const auto& b) { return ChatRoom::Compare(*a, *b); });
  SortedRooms.SetListValue(std::move(rooms));
  HasUnreadMessages = unread > 0;
  TotalUnreadMessagesString = ChatRoomView::UnreadText(unread);
}

void ChatWindow::ShowPreferredRoom() {
  ChatState& state = *ChatState::Instance;
  if (const Ref<ChatRoom> pinned = ChatState::PinnedRoom; pinned && onlyShowPinnedRooms) {
    return state.ShowRoom(pinned->Id);
  }
  // The search below matters to a window for pinned rooms when nothing is pinned: its list is
  // empty although rooms are joined. In other windows an empty list means that there are none.
  if (!SortedRooms->empty()) return state.ShowRoom(SortedRooms->front()->Id);
  for (const auto& [id, room] : state.JoinedChatRooms) {
    if (room->ChatType == ChatRoomType::Tharnum) return state.ShowRoom(id);
  }
}

void ChatWindow::NextRoom() { ShowNeighbour(1); }
void ChatWindow::PrevRoom() { ShowNeighbour(-1); }

void ChatWindow::ShowNeighbour(int step) {
  const std::vector<Ref<ChatRoom>>& rooms = SortedRooms;
  const auto open = std::ranges::find(rooms, *ActiveChatRoom);
  // The ends do not wrap around: with three rooms and the last one open, a step of 1 gives 3 and
  // is refused. A room that is not in the list counts as standing behind the last, so a step of -1
  // leads from it to the last room.
  const std::ptrdiff_t next = open - rooms.begin() + step;
  if (next < 0 || next >= std::ssize(rooms)) return;
  ChatState::Instance->ShowRoom(std::string(rooms[std::size_t(next)]->Id));
}

void ChatWindow::SendChatMessage() {
  const std::string text = messageField->text;
  if (!*ActiveChatRoom || !ChatState::Settings || text.empty()) return;
  // A text that is too long stays in the field, so that the player can shorten it.
  if (LengthOf(text, &Chat::ChatSettings::message) == TextLength::TooLong) {
    return GeneralInfoDialog::ShowAtOnce({Strings::MENU_CHAT, Strings::CHAT_MESSAGE_TOO_LONG});
  }
  messageField->text = "";
  ChatState::Instance->Say(**ActiveChatRoom, text);
}

void ChatWindow::ShareBookmark() {
  if (!*ActiveChatRoom) return;
  DialogSystem::EnqueuePage({GuiPageIdentifier::s_dialog_chat_bookmark,
                             BookmarkPageParameters{ActiveChatRoom->get()->Id}});
}

void ChatWindow::TogglePinRoom() {
  if (!*ActiveChatRoom || !TogglePinInteractable) return;
  // Blocks further presses until the answer has come; a second request would be made from the same
  // old pinned state.
  TogglePinInteractable = false;
  const std::string roomId = ActiveChatRoom->get()->Id;
  ChatState::Send(Chat::PinRoom{.roomId = roomId, .unPin = ActiveChatRoom->get()->Pinned},
                  {this, [=, this](int, int status) {
                     // The player may have opened another room meanwhile, so the button follows
                     // the room open now, while the pin is changed by the id remembered from the
                     // request.
                     TogglePinInteractable = *ActiveChatRoom && ActiveChatRoom->get()->CanBeLeft();
                     ChatState::TellIfRefused(status);
                     if (IsHandled(status)) ChatState::Instance->TogglePinRoom(roomId);
                     ShowRooms();
                   }});
}

void ChatWindow::OnOpenChatWindow(bool isExpanded) {
  ExpandingChatOpen = isExpanded;
  OnExpandingChatOpened(isExpanded);
  if (isExpanded) CheckForHeroRenamePrompt();
}

void ChatWindow::CheckForHeroRenamePrompt() {
  const Ref<Player>& me = PlayerState::me;
  // The order matters: Add runs before the name is looked at, so a player who has chosen one is
  // entered as well. The dialog comes only if Add returns true and he has no chosen name.
  if (!me || !Prompted().Add(me->PlayerId) || me->HasChosenName) return;
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_conqueror_rename, StringPageParameters{me->OriginalName()}});
}
