/*
 * Fills one row of a chat room's member list and decides which actions it offers. Refresh sets
 * every field from the item, while events repeat what they touch: a change of the contact runs the
 * whole Refresh, a change of roles in the room only ShowPermissions, a mute update only ShowMuted.
 * Both of these read IsLocalPlayer, so Refresh has to set it before it calls them.
 */
#include "chat/players/ChatRoomContactView.h"

#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/chat/ChatState.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(ChatRoomContactView, PlayerName, PlayerId, IsOnline, IsLocalPlayer, IsAnySpecialRole,
        RoleName, CanRemovePlayerFromRoom, CanApproveJoinRequest, CanUnbanPlayer,
        CanPromoteToModerator, CanDemoteToUser, CanTransferOwnership, IsMuted, CanMutePlayer,
        ShowOptions)
LIST(ChatRoomContactDynamicListView, ChatRoomContactView)

using Chat::PlayerRole;

namespace {

// Roles without a title of their own, such as USER and VIEWER, end in NONE, which ShowRole takes
// to mean that there is nothing to show.
Strings NameOf(PlayerRole role) {
  switch (role) {
    case PlayerRole::OWNER:
      return Strings::CHAT_ROLE_OWNER;
    case PlayerRole::MODERATOR:
      return Strings::CHAT_ROLE_MODERATOR;
    case PlayerRole::REQUESTED:
      return Strings::CHAT_ROLE_REQUESTED;
    case PlayerRole::BANNED:
      return Strings::CHAT_ROLE_BANNED;
    default:
      return Strings::NONE;
  }
}

}  // namespace

void ChatRoomContactView::OnEnable() {
  ItemView::OnEnable();
  Listen(ChatState::_onPlayerMuteUpdate, &ChatRoomContactView::ShowMuted);
}

void ChatRoomContactView::OnItemChanged() {
  // The ear owns the subscriptions to the contact and the room. It goes before anything else, even
  // if the new item has no contact, so that the former ones no longer call this row.
  ear_.reset();
  if (!Item().Contact) return;
  ear_.emplace();
  Item().Contact->_onSet += {&*ear_, [this] { Refresh(); }};
  // What the local player may do changes with his own role.
  if (const Ref<ChatRoom>* room = ChatState::Instance->JoinedChatRooms.Find(Item().RoomId)) {
    (*room)->_onRolesChange += {&*ear_, [this] { ShowPermissions(); }};
  }
}

void ChatRoomContactView::Refresh() {
  ItemView::Refresh();
  if (!Item().Contact) return;
  const Chat::Player& player = Item().Contact->Player;
  const Ref<ChatContact>& me = ChatState::Instance->LocalPlayer;
  PlayerName = Item().Contact->Name();
  PlayerId = player.tharnumPlayerId;
  IsOnline = player.playerIsOnline == Chat::PlayerStatus::ONLINE;
  IsLocalPlayer = me && me->Id() == Item().Contact->Id();
  ShowRole();
  ShowPermissions();
  ShowMuted();
}

void ChatRoomContactView::ShowRole() {
  const Strings name = NameOf(Item().Role);
  IsAnySpecialRole = name != Strings::NONE;
  RoleName = IsAnySpecialRole ? StringTable::GetString(name) : "";
}

/// Moderators run the room; only its owner can hand it over, and to a moderator.
void ChatRoomContactView::ShowPermissions() {
  const Ref<ChatRoom>* room = ChatState::Instance->JoinedChatRooms.Find(Item().RoomId);
  // In a room that he has not joined the local player counts as VIEWER. The comparison below needs
  // PlayerRole to be ordered by rank.
  const PlayerRole mine = room ? (*room)->LocalPlayerRole() : PlayerRole::VIEWER;
  const bool decides = mine >= PlayerRole::MODERATOR;
  const PlayerRole his = Item().Role;
  CanRemovePlayerFromRoom = CanPromoteToModerator = decides && his == PlayerRole::USER;
  CanApproveJoinRequest = decides && his == PlayerRole::REQUESTED;
  CanUnbanPlayer = decides && his == PlayerRole::BANNED;
  // A moderator sees his own row with the role MODERATOR, too; without the last condition he could
  // demote himself.
  CanDemoteToUser = decides && his == PlayerRole::MODERATOR && !IsLocalPlayer;
  CanTransferOwnership = mine == PlayerRole::OWNER && his == PlayerRole::MODERATOR;
}

void ChatRoomContactView::ShowMuted() {
  if (!Item().Contact) return;
  // On the player's own row both flags are false; on each other row exactly one of them is true.
  const bool isMuted = ChatState::Instance->IsPlayerMuted(Item().Contact->Id());
  IsMuted = isMuted && !IsLocalPlayer;
  CanMutePlayer = !isMuted && !IsLocalPlayer;
}

void ChatRoomContactView::ShowOptions() {
  if (!Item().Contact) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_chat_room_contact_options,
                          ChatRoomContactOptionsDialogParameters{Item()}});
}
