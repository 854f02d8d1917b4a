#include "chat/window/ChatWindow.h"

#include "chat/window/ChatInputShare.h"
#include "chat/window/ChatRoomView.h"
#include "engine/language/StableSort.h"
#include "engine/language/Utf16.h"
#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "model/map/BookmarkPageParameters.h"
#include "model/player/PlayerState.h"
#include "net/IfCutOff.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/TypePageParameters.h"

MEMBERS(ChatWindow, ActiveChatRoom, SortedRooms, ShowMenu, TogglePinInteractable, MessageSizeLimit,
        TotalUnreadMessagesString, HasUnreadMessages, HasPinnedRoom, HasAllianceRoom, ChatConnected,
        IsChatVersionOutdated, onlyShowPinnedRooms, promptsForName, messageField,
        OnTharnumRoomShown, SendChatMessage, ShareBookmark, NextRoom, PrevRoom, TogglePinRoom,
        ToggleMenuList, OnOpenChatWindow)

using ChatRoomType = ChatRoom::ChatRoomType;

Global<bool> ChatWindow::ExpandingChatOpen;
Global<Event<bool>> ChatWindow::OnExpandingChatOpened;

namespace {

/// Who has been asked for a name. One list for all windows.
SavedPlayerIds& Prompted() {
  static Global<std::shared_ptr<SavedPlayerIds>> prompted;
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
}

void ChatWindow::OnEnable() {
  ExpandingChatOpen = false;
  ShowState();
  if (!ChatState::Instance) return;
  Listen(ChatState::_onShowRoom, &ChatWindow::OnShowRoom);
  ShowRooms();
  if (!ChatState::Instance->IsAlreadyConnected()) ChatState::Instance->Connect();
  const Ref<ChatRoom> open = ChatState::ActiveChatRoom, pinned = ChatState::PinnedRoom;
  if (open && (!onlyShowPinnedRooms || open->Pinned)) {
    OnShowRoom();
  } else {
    pinned ? ChatState::Instance->ShowRoom(pinned->Id) : ShowPreferredRoom();
  }
  if (promptsForName && !onlyShowPinnedRooms) CheckForHeroRenamePrompt();
}

/// Of the connection, and what it allows.
void ChatWindow::ShowState() {
  const Handle<ChatState>& state = ChatState::Instance;
  ChatConnected = state && state->LoginCompleted && !ChatState::Connection()->IsOver();
  IsChatVersionOutdated = state && state->VersionIsOutdated;
  const bool isLimited = ChatState::Settings && ChatState::Settings->message;
  MessageSizeLimit = isLimited ? ChatState::Settings->message->max : 0;
}

void ChatWindow::OnLoginComplete() {
  ShowState();
  ShowRooms();
  // The room that stood open is open again.
  ChatState::ActiveChatRoom ? OnShowRoom() : ShowPreferredRoom();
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

void ChatWindow::OnShowRoom() {
  const Ref<ChatRoom> room = ChatState::ActiveChatRoom;
  ActiveChatRoom = room;
  if (room->ChatType == ChatRoomType::Tharnum) OnTharnumRoomShown();
  TogglePinInteractable = room->CanBeLeft();
  ShowMenu = false;
  ShowRooms();
}

void ChatWindow::ShowRooms() {
  std::vector<Ref<ChatRoom>> rooms;
  int unread = 0;
  bool hasPinned = false, hasAlliance = false;
  for (const auto& [id, room] : ChatState::Instance->JoinedChatRooms) {
    if (!onlyShowPinnedRooms || room->Pinned) rooms.push_back(room);
    unread += room->UnreadMessageCount;
    hasPinned |= room->Pinned && room->CanBeLeft();
    hasAlliance |= room->ChatType == ChatRoomType::Alliance;
  }
  StableSort(rooms, [](const auto& a, const auto& b) { return ChatRoom::Compare(*a, *b); });
  SortedRooms.SetListValue(std::move(rooms));
  HasPinnedRoom = hasPinned;
  HasAllianceRoom = hasAlliance;
  HasUnreadMessages = unread > 0;
  TotalUnreadMessagesString = ChatRoomView::UnreadText(unread);
}

void ChatWindow::ShowPreferredRoom() {
  ChatState& state = *ChatState::Instance;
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
  const std::ptrdiff_t next = open - rooms.begin() + step;
  if (next < 0 || next >= std::ssize(rooms)) return;
  ChatState::Instance->ShowRoom(std::string(rooms[std::size_t(next)]->Id));
}

void ChatWindow::SendChatMessage() {
  const std::string text = messageField->text;
  if (!*ActiveChatRoom || !ChatState::Settings || text.empty()) return;
  const int limit = MessageSizeLimit;
  if (limit > 0 && int(Utf16Length(text)) > limit) {
    return GeneralInfoDialog::ShowAtOnce({Strings::MENU_CHAT, Strings::CHAT_MESSAGE_TOO_LONG});
  }
  if (ChatState::Connection()->IsOver()) ChatState::Instance->Connect();
  // What did not arrive is the player's to send again, if he is still there.
  const std::string roomId = ActiveChatRoom->get()->Id;
  const auto answered = [=](int messageId, int status) {
    const bool isThere = ChatState::ActiveChatRoom && ChatState::ActiveChatRoom->Id == roomId;
    if (isThere && (IsRefused(status) || IsCutOff(messageId, status))) ChatInputShare::Return(text);
  };
  ChatState::Send(Chat::SendMessage{.roomId = roomId, .message = text}, {kNoOwner, answered});
  messageField->text = "";
}

void ChatWindow::ShareBookmark() {
  if (!*ActiveChatRoom) return;
  DialogSystem::EnqueuePage({GuiPageIdentifier::s_dialog_chat_bookmark,
                             BookmarkPageParameters{ActiveChatRoom->get()->Id}});
}

void ChatWindow::TogglePinRoom() {
  if (!*ActiveChatRoom || !TogglePinInteractable) return;
  TogglePinInteractable = false;
  const std::string roomId = ActiveChatRoom->get()->Id;
  ChatState::Send(Chat::PinRoom{.roomId = roomId, .unPin = ActiveChatRoom->get()->Pinned},
                  {this, [=, this](int, int status) {
                     TogglePinInteractable = *ActiveChatRoom && ActiveChatRoom->get()->CanBeLeft();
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
  if (!me || !Prompted().Add(me->PlayerId) || me->HasChosenName) return;
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_conqueror_rename, StringPageParameters{me->OriginalName()}});
}
