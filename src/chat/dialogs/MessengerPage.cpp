/*
 * Opens the conversation with a player whose name comes with the page's parameters. A private room
 * with him that is already joined is shown at once. Otherwise the name is searched for, and the id
 * in the answer is used to open a private message. Loading is set when the search starts and holds
 * off another opening until Finish, while name_ tells which answer is meant.
 */
#include "enums/Strings.h"
#include "model/chat/ChatState.h"
#include "model/player/MessengerPageParameters.h"
#include "net/IfCutOff.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// The page of the chat. Others open it to talk with a player, whom they know by his name.
class MessengerPage : public GuiPageContent {
 public:
  Bindable<bool> Loading;

 protected:
  void OnEnable() override {
    Listen(ChatState::_onSearchPlayersResponse, &MessengerPage::OnPlayersFound);
  }
  void OnShow(const GuiPageParameters& parameters) override {
    const auto* opened = parameters.As<MessengerPageParameters>();
    if (opened && !opened->PlayerName.empty() && !Loading) OpenPlayer(opened->PlayerName);
  }
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void OpenPlayer(const std::string& name) {
    if (const Ref<ChatRoom> known = ConversationWith(name)) {
      return ChatState::Instance->ShowRoom(known->Id);
    }
    Loading = true;
    name_ = name;
    // A request that was cut off is left alone here, because IfCutOff gets a callback of its own
    // that starts OpenPlayer again. Other failures end the attempt.
    const auto answered = [this](int messageId, int status) {
      if (!IsHandled(status) && !IsCutOff(messageId, status)) Fail();
    };
    ChatState::Send(Chat::SearchPlayersRequest{.searchPattern = name, .limit = 1},
                    IfCutOff({this, [=, this] { OpenPlayer(name); }}, {this, answered}));
  }

  static Ref<ChatRoom> ConversationWith(const std::string& name) {
    const Ref<ChatContact>& me = ChatState::Instance->LocalPlayer;
    for (const auto& [id, room] : ChatState::Instance->JoinedChatRooms) {
      if (room->ChatType != ChatRoom::ChatRoomType::PrivateMessage) continue;
      for (const ChatRoomContact& member : room->PlayersInRoom) {
        // The player himself is passed over. Otherwise his own name would match any conversation
        // in which he is a member.
        if (member.Contact != me && member.Contact->Name() == name) return room;
      }
    }
    return {};
  }

  /// Other pages search, too.
  void OnPlayersFound(const Chat::SearchPlayersResponse& found) {
    if (!Loading || name_.empty() || found.searchPattern != name_) return;
    // The first hit must bear exactly this name: if a search for "Ann" brings "Anna", it counts as
    // a failure.
    const bool isHim = !found.results.empty() && found.results.front().playerName == name_;
    if (!isHim) return Fail();
    const auto opened = [this](bool isOpen) { isOpen ? Finish() : Fail(); };
    ChatState::Instance->ShowPrivateMessage(found.results.front().playerId.value_or(""),
                                            {this, opened});
  }

  void Fail() {
    // The text needs name_, so it is built before Finish clears the name.
    GeneralInfoDialog::ShowAtOnce(
        {Strings::CHAT_NEW_CONVERSATION, {Strings::CHAT_CANNOT_START_CONVERSATION, {name_}}});
    Finish();
  }
  void Finish() {
    name_.clear();
    Loading = false;
  }

  std::string name_;  // of whom it looks for
};
MEMBERS(MessengerPage, Loading)

}  // namespace
