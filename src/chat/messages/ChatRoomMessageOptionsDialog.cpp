/*
 * Offers actions on one chat message and its author: mute or unmute him, see his profile, save the
 * message or remove it from the saved ones. OnShow takes the message from the parameters, and the
 * buttons act on it through ChatState and PlayerState. The two mute flags are worked out on
 * showing and after each change of a mute while the dialog is open.
 */
#include "chat/messages/ChatRoomMessageOptionsDialog.h"

#include "model/chat/ChatState.h"
#include "model/player/PlayerState.h"

MEMBERS(ChatRoomMessageOptionsDialog, ChatMessage, CanMutePlayer, CanUnmutePlayer, IgnorePlayer,
        RemovePlayerIgnore, SaveMessage, RemoveSavedMessage, ViewPlayer)

void ChatRoomMessageOptionsDialog::OnEnable() {
  ListenWhileOpen(ChatState::_onPlayerMuteUpdate,
                  &ChatRoomMessageOptionsDialog::UpdateMuteBindings);
}

void ChatRoomMessageOptionsDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<ChatRoomMessageOptionsDialogParameters>();
  // Without parameters of this kind the message from before stays.
  if (opened) ChatMessage = opened->chatMessage;
  UpdateMuteBindings();
}

void ChatRoomMessageOptionsDialog::UpdateMuteBindings() {
  // The binding may hold no message yet, so each action tests for that before it reads the record.
  if (!*ChatMessage) return;
  const Chat::Message& message = ChatMessage->get()->Message();
  const bool isOwn = PlayerState::IsMe(message.tharnumPlayerId);
  // For the player's own messages, and for those that nobody said, both flags are false. Otherwise
  // exactly one is true.
  const bool mayMute = !isOwn && !message.playerId.empty();
  const bool isMuted = ChatState::Instance->IsPlayerMuted(message.playerId);
  CanMutePlayer = mayMute && !isMuted;
  CanUnmutePlayer = mayMute && isMuted;
}

void ChatRoomMessageOptionsDialog::Mute(bool unmute) {
  if (!*ChatMessage) return;
  const Chat::Message& message = ChatMessage->get()->Message();
  ChatState::Instance->MutePlayer(message.playerId, message.playerName, unmute);
}

void ChatRoomMessageOptionsDialog::SaveMessage() {
  if (*ChatMessage) ChatState::Instance->SaveMessage(std::string(ChatMessage->get()->Id()));
}
void ChatRoomMessageOptionsDialog::RemoveSavedMessage() {
  if (*ChatMessage) ChatState::Instance->RemoveSavedMessage(std::string(ChatMessage->get()->Id()));
}

void ChatRoomMessageOptionsDialog::ViewPlayer() {
  if (!*ChatMessage) return;
  PlayerState::Instance->ShowPlayerProfile(ChatMessage->get()->Message().tharnumPlayerId);
}
