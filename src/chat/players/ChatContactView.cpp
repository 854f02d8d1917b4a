/*
 * Shows a chat contact in a list, keeps the row up to date while the contact changes, and starts a
 * private conversation with him. SetRoomScope marks him if he doesn't fit a planned room.
 */
#include "chat/players/ChatContactView.h"

#include "enums/Strings.h"
#include "model/chat/ChatState.h"
#include "ui/pages/GeneralInfoDialog.h"

MEMBERS(ChatContactView, PlayerName, PlayerId, IsOnline, NotInTharnum, NotInAlliance,
        StartConversation, RemoveContact)
LIST(ChatContactListView, ChatContactView)

void ChatContactView::OnItemChanged() {
  // Ends the tie to the contact shown before, even if the row is now empty.
  ear_.reset();
  if (!Item()) return;
  ear_.emplace();
  Item()->_onSet += {&*ear_, [this] { Refresh(); }};
}

void ChatContactView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  PlayerName = Item()->Name();
  PlayerId = Item()->Player.tharnumPlayerId;
  IsOnline = Item()->Player.playerIsOnline == Chat::PlayerStatus::ONLINE;
}

void ChatContactView::SetRoomScope(Chat::RoomScope scope) {
  // An empty row counts as fitting, which clears both marks.
  const bool fits =
      !Item() || ChatState::Instance->ValidateContactForNewLocalChatRoomScope(*Item(), scope);
  NotInTharnum = !fits && scope == Chat::RoomScope::THARNUM;
  NotInAlliance = !fits && scope == Chat::RoomScope::ALLIANCE;
}

void ChatContactView::StartConversation() {
  if (!Item()) return;
  // The callback has no owner and may run when the row shows somebody else, so it keeps its own
  // copy of the name.
  const auto finished = [name = Item()->Name()](bool isOpen) {
    if (isOpen) return;
    GeneralInfoDialog::ShowAtOnce(
        {Strings::CHAT_NEW_CONVERSATION, {Strings::CHAT_CANNOT_START_CONVERSATION, {name}}});
  };
  ChatState::Instance->ShowPrivateMessage(Item()->Id(), {kNoOwner, finished});
}
