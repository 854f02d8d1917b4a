/*
 * Shows the messages that the player has saved. The dialog requests them when it is shown and
 * again when the saved ids change, and the answer comes by a separate event that replaces the
 * list.
 */
#include "model/chat/ChatState.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/widgets/ServerContent.h"

namespace {

/// The messages that the player has kept.
class SavedMessagesDialog : public GuiPageContent {
 public:
  Handle<ServerContent> content;
  Bindable<std::vector<Ref<ChatMessage>>> ChatMessages;

 protected:
  void OnEnable() override {
    // A message that is saved or removed isn't patched into the list: the whole of it is requested
    // again.
    ListenWhileOpen(ChatState::_onSavedMessageIdsUpdated, &SavedMessagesDialog::Request);
    Listen(ChatState::_onRequestSavedMessageResult, &SavedMessagesDialog::UpdateEntries);
  }
  void OnShow(const GuiPageParameters&) override { Request(); }

 private:
  void Request() {
    content->Ask({this, [](const AckHandler& answered) {
                    ChatState::Send(Chat::RequestSavedMessages(), answered);
                  }});
  }
  void UpdateEntries(const std::vector<Chat::Message>& saved) {
    std::vector<Ref<ChatMessage>> messages;
    for (const Chat::Message& message : saved) messages.push_back(New<ChatMessage>(message));
    ChatMessages = std::move(messages);
  }
};
MEMBERS(SavedMessagesDialog, content, ChatMessages)

}  // namespace
