#pragma once

#include <optional>

#include "chat/Ear.h"
#include "model/chat/ChatContact.h"
#include "ui/lists/DynamicListView.h"

/// For s_dialog_chat_room_contact_options.
struct ChatRoomContactOptionsDialogParameters {
  ChatRoomContact contact;
  bool operator==(const ChatRoomContactOptionsDialogParameters&) const = default;
};

/// A member of a chat room, and what the local player may do about him there.
class ChatRoomContactView : public ItemView<ChatRoomContact> {
 public:
  Bindable<std::string> PlayerName;
  Bindable<std::string> PlayerId;  ///< in the game
  Bindable<bool> IsOnline, IsLocalPlayer;
  Bindable<bool> IsAnySpecialRole;
  Bindable<std::string> RoleName;  ///< of such a one
  Bindable<bool> CanRemovePlayerFromRoom, CanApproveJoinRequest, CanUnbanPlayer,
      CanPromoteToModerator, CanDemoteToUser, CanTransferOwnership;
  Bindable<bool> IsMuted, CanMutePlayer;

  void Refresh() override;
  void ShowOptions();

 protected:
  void OnEnable() override;
  void OnItemChanged() override;

 private:
  void ShowRole();
  void ShowPermissions();
  void ShowMuted();

  std::optional<Ear> ear_;  // hears of the player for as long as he is shown
};
