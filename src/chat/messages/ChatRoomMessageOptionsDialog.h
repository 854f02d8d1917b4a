#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "model/chat/ChatMessage.h"
#include "ui/pages/GuiPageContent.h"

/// For s_dialog_chat_message_details.
struct ChatRoomMessageOptionsDialogParameters {
  Ref<ChatMessage> chatMessage;
  bool operator==(const ChatRoomMessageOptionsDialogParameters&) const = default;
};

/// What the player can do about something that was said, and about who said it.
class ChatRoomMessageOptionsDialog : public GuiPageContent {
 public:
  Bindable<Ref<::ChatMessage>> ChatMessage;
  Bindable<bool> CanMutePlayer, CanUnmutePlayer;

  // What buttons do.
  void IgnorePlayer() { Mute(false); }
  void RemovePlayerIgnore() { Mute(true); }
  void SaveMessage();
  void RemoveSavedMessage();
  void ViewPlayer();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  void Mute(bool unmute);
  void UpdateMuteBindings();
};
