/*
 * Offers actions on a member of a chat room, from answering his request to join up to handing him
 * the room. OnShow takes the member from the parameters, finds his room among the joined ones and
 * subscribes to its changes of roles. Follow then keeps the member's role current, or closes the
 * dialog when he has none any more. The buttons pass their requests to ChatState and don't change
 * the shown member themselves.
 */
#include <optional>

#include "chat/Ear.h"
#include "chat/players/ChatRoomContactView.h"
#include "diagnostics/VNOutput.h"
#include "enums/GuiPageIdentifier.h"
#include "model/chat/ChatState.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

using Chat::PlayerRole;

/// What the player can do about a member of a chat room. It follows him: once he is a moderator,
/// for example, the room can be handed over to him.
class ChatRoomContactOptionsDialog : public GuiPageContent {
 public:
  Bindable<ChatRoomContact> ChatContact;

  void AcceptJoinRequest() { ActJoinRequest(false); }
  void RejectJoinRequest() { ActJoinRequest(true); }
  void KickPlayer() { Kick(false); }
  void BanPlayer() { Kick(true); }
  void UnbanPlayer() {
    // Member() may hold no contact, so each action asks IsValid before it reads the id.
    if (IsValid()) ChatState::Instance->UnbanPlayer(Member().RoomId, Member().Contact->Id());
  }
  void ViewPlayer() {
    if (!IsValid()) return;
    PlayerState::Instance->ShowPlayerProfile(Member().Contact->Player.tharnumPlayerId);
  }
  void IgnorePlayer() { Mute(false); }
  void RemovePlayerIgnore() { Mute(true); }
  void MakeModerator() { ChangeRole(PlayerRole::MODERATOR); }
  void RemoveModerator() { ChangeRole(PlayerRole::USER); }
  void TransferOwnership() { ChangeRole(PlayerRole::OWNER); }

 protected:
  void OnEnable() override {
    ListenWhileOpen(ChatState::_onCloseRoom, [this](const std::string& id) {
      // Other rooms may close without any effect here; only the member's own room takes the dialog
      // with it.
      if (IsValid() && id == Member().RoomId) Close();
    });
  }
  void OnShow(const GuiPageParameters& parameters) override {
    const auto* opened = parameters.As<ChatRoomContactOptionsDialogParameters>();
    // The earlier room is let go before any of the returns below, so its events can't change the
    // member who is shown now.
    ear_.reset();
    // Without parameters of this kind the member from before stays, and his room is looked up
    // again.
    if (opened) ChatContact = opened->contact;
    if (!IsValid()) return;
    const Ref<ChatRoom>* room = ChatState::Instance->JoinedChatRooms.Find(Member().RoomId);
    // Without the room there are no roles to follow, so the dialog logs the case and closes.
    if (!room) {
      VNOutput::LogError("Trying to edit contact for a chat room not in memory: " +
                         Member().RoomId);
      return Close();
    }
    // The subscription covers changes from now on, and the call of Follow below catches up with
    // those that came before.
    ear_.emplace();
    (*room)->_onRolesChange += {&*ear_, [this, of = room->get()] { Follow(*of); }};
    // Another dialog may have lain over this one meanwhile.
    Follow(**room);
  }
  // A hidden dialog hears nothing of the room. OnShow subscribes anew and brings the role up to
  // date.
  void OnHide(const GuiPageParameters&) override { ear_.reset(); }

 private:
  const ChatRoomContact& Member() const { return ChatContact.Value(); }
  bool IsValid() const { return bool(Member().Contact); }

  /// Who has left the room is of no interest any more.
  void Follow(const ChatRoom& room) {
    const PlayerRole* role = room.PlayerRoles.Find(Member().Contact->Id());
    if (role) {
      // The contact and room stay the same, and the role is replaced. Assigning a whole new value
      // lets what is bound to ChatContact follow, for example when a USER has become a MODERATOR.
      ChatContact = ChatRoomContact{Member().Contact, Member().RoomId, *role};
    } else {
      Close();
    }
  }
  static void Close() {
    DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_chat_room_contact_options);
  }

  void ActJoinRequest(bool reject) {
    if (!IsValid()) return;
    // The request takes a list of players, but here it names just this one. Accepting and
    // rejecting differ only in the flag.
    ChatState::Ask(Chat::ActJoinRoomRequest{
        .roomId = Member().RoomId, .playerIds = {Member().Contact->Id()}, .reject = reject});
  }
  void Kick(bool applyBan) {
    if (!IsValid()) return;
    // A ban is a kick with applyBan set, so both buttons come through here.
    ChatState::Instance->KickPlayer(Member().RoomId, Member().Contact->Id(), applyBan);
  }
  void Mute(bool unmute) {
    if (!IsValid()) return;
    ChatState::Instance->MutePlayer(Member().Contact->Id(), Member().Contact->Name(), unmute);
  }
  // The member goes along with the role that he has now, next to the one he is to get. The dialog
  // shows the new role only when the room reports it and Follow runs.
  void ChangeRole(PlayerRole role) {
    if (IsValid()) ChatState::Instance->RequestChangePlayerRole(Member(), role);
  }

  std::optional<Ear> ear_;  // hears of the room for as long as the dialog is open
};
MEMBERS(ChatRoomContactOptionsDialog, ChatContact, AcceptJoinRequest, RejectJoinRequest, KickPlayer,
        BanPlayer, UnbanPlayer, ViewPlayer, IgnorePlayer, RemovePlayerIgnore, MakeModerator,
        RemoveModerator, TransferOwnership)

}  // namespace
