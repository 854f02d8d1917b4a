/*
 * Two search forms of the chat, one for players and one for rooms, on a common base. ChatSearch
 * checks the name, sends the request and keeps the button and the messages up to date, while the
 * derived classes supply the limits, the request and the list of results. After Search, the
 * acknowledgement and the results come back separately: the first ends the waiting, the second
 * arrives as an event that the derived class takes up in OnFound. Such an event counts only if its
 * pattern is the one that was sent last.
 */
#include "chat/dialogs/TextLength.h"
#include "chat/players/ChatContactView.h"
#include "chat/window/ChatRoomView.h"
#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "net/IfCutOff.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"

namespace {

/// Looks for players or rooms by a name that the player enters.
class ChatSearch : public Component {
 public:
  Handle<InputField> inputField;
  Bindable<bool> SearchEnabled;  ///< the name is long enough, and no answer is awaited
  Bindable<bool> IsSearching;
  Bindable<std::string> ErrorString;
  Bindable<bool> ShowErrorText;

  void Search();

 protected:
  // The constructors of the derived classes fill this by position, so the order of the three
  // matters.
  struct Texts {
    Strings tooShort, tooLong, nothingFound;
  };
  explicit ChatSearch(Texts texts) : texts_(texts) {}

  void OnCreate() override;
  void OnEnable() override;

  virtual TextLength Length(const std::string& name) const = 0;
  virtual Packet Request(const std::string& name) const = 0;
  virtual void ClearResults() = 0;
  /// Whether this is what it waits for: others search, too.
  bool IsMeant(const std::optional<std::string>& searched) const;
  void ShowFound(bool found);
  void ShowError(Strings error);

 private:
  void CheckSearchLegality();

  const Texts texts_;
  // The name as it was sent, since the text in the field may change before the answer comes. Empty
  // as long as nothing was searched.
  std::string searched_;
};

}  // namespace

void ChatSearch::OnCreate() {
  inputField->onValueChanged += {this, [this] { CheckSearchLegality(); }};
}

void ChatSearch::OnEnable() {
  // The limits for names come from the settings, so a name that was too long may fit after an
  // update.
  Listen(ChatState::_onUpdateSettings, &ChatSearch::CheckSearchLegality);
  IsSearching = false;
  // Results of a search from before may still arrive. With nothing in here, IsMeant turns them
  // down.
  searched_.clear();
  ClearResults();
  CheckSearchLegality();
}

void ChatSearch::CheckSearchLegality() {
  const std::string& name = inputField->text;
  const TextLength length = Length(name);
  SearchEnabled = length == TextLength::Fits && !IsSearching;
  // Who has entered nothing has made no mistake.
  const bool isShort = length == TextLength::TooShort && !name.empty();
  // Runs with every change of the text, so typing also removes an older message, such as the one
  // that nothing was found.
  ShowError(isShort                         ? texts_.tooShort
            : length == TextLength::TooLong ? texts_.tooLong
                                            : Strings::NONE);
}

void ChatSearch::ShowError(Strings error) {
  ShowErrorText = error != Strings::NONE;
  ErrorString = ShowErrorText ? StringTable::GetString(error) : "";
}

void ChatSearch::Search() {
  if (!SearchEnabled) return;
  ClearResults();
  ShowError(Strings::NONE);
  searched_ = inputField->text;
  IsSearching = true;
  SearchEnabled = false;
  // The text may have been changed during the search, so its length is checked anew. The message
  // is left alone, because the results may have come first and set one.
  const auto answered = [this] {
    IsSearching = false;
    SearchEnabled = Length(inputField->text) == TextLength::Fits;
  };
  ChatState::Send(Request(searched_), IfCutOff({this, &ChatSearch::Search}, {this, answered}));
}

bool ChatSearch::IsMeant(const std::optional<std::string>& searched) const {
  // Before the first search nothing matches. An answer without a pattern doesn't either, as an
  // empty optional is never equal to a string.
  return !searched_.empty() && searched == searched_;
}

void ChatSearch::ShowFound(bool found) { ShowError(found ? Strings::NONE : texts_.nothingFound); }

namespace {

/// Looks for players, to talk with one of them.
class CreateConversationView : public ChatSearch {
 public:
  CreateConversationView()
      : ChatSearch({Strings::CHAT_PLAYER_NAME_TOO_SHORT, Strings::CHAT_PLAYER_NAME_TOO_LONG,
                    Strings::CHAT_PLAYER_NOT_FOUND}) {}
  Handle<DynamicListView<ChatContactView>> results;

 protected:
  void OnEnable() override {
    ChatSearch::OnEnable();
    Listen(ChatState::_onSearchPlayersResponse, &CreateConversationView::OnFound);
  }
  TextLength Length(const std::string& name) const override {
    return LengthOf(name, &Chat::ChatSettings::playerSearch);
  }
  Packet Request(const std::string& name) const override {
    return Chat::SearchPlayersRequest{.searchPattern = name};
  }
  void ClearResults() override { results->SetItems({}); }

 private:
  void OnFound(const Chat::SearchPlayersResponse& answer) {
    // Checked before the list is touched, so that a foreign answer doesn't replace the results
    // that are shown.
    if (!IsMeant(answer.searchPattern)) return;
    std::vector<Ref<ChatContact>> players;
    for (const Chat::Player& player : answer.results) players.push_back(New<ChatContact>(player));
    results->SetItems(players);
    ShowFound(!players.empty());
  }
};
MEMBERS(CreateConversationView, inputField, SearchEnabled, IsSearching, ErrorString, ShowErrorText,
        results, Search)

/// Looks for rooms that the player can enter. One that somebody has told him of he enters by its
/// id.
class JoinChatRoomView : public ChatSearch {
 public:
  JoinChatRoomView()
      : ChatSearch({Strings::CHAT_ROOM_NAME_TOO_SHORT, Strings::CHAT_ROOM_NAME_TOO_LONG,
                    Strings::CHAT_ROOM_NOT_FOUND}) {}
  Handle<ChatRoomDynamicListView> results;

  // Takes the same text as an id. The limits for names don't apply, and searched_ isn't needed,
  // because the status comes straight back to the callback.
  void EnterById() {
    const std::string& id = inputField->text;
    ClearResults();
    ShowError(Strings::NONE);
    ChatState::Instance->DoJoinRoomRequest(
        id, {this, [this](int status) {
               // The place for errors serves for good news too: a handled status shows CHAT_ASKED
               // there.
               ShowError(IsHandled(status) ? Strings::CHAT_ASKED : Strings::CHAT_ROOM_NOT_FOUND);
             }});
  }

 protected:
  void OnEnable() override {
    ChatSearch::OnEnable();
    Listen(ChatState::_onSearchRoomsResponse, &JoinChatRoomView::OnFound);
    // Whoever has entered one wants to see it.
    Listen(ChatState::_onShowRoom,
           [] { DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_new_chatroom); });
  }
  TextLength Length(const std::string& name) const override {
    return LengthOf(name, &Chat::ChatSettings::roomName);
  }
  Packet Request(const std::string& name) const override {
    return Chat::SearchRoomsRequest{.searchPattern = name};
  }
  void ClearResults() override { results->SetItems({}); }

 private:
  void OnFound(const Chat::SearchRoomsResponse& answer) {
    if (!IsMeant(answer.searchPattern)) return;
    std::vector<Ref<ChatRoom>> rooms;
    for (const Chat::Room& room : answer.results) rooms.push_back(New<ChatRoom>(room));
    results->SetItems(rooms);
    // Goes by what the list holds after SetItems, not by the number of rooms in the answer.
    ShowFound(!results->Items().empty());
  }
};
MEMBERS(JoinChatRoomView, inputField, SearchEnabled, IsSearching, ErrorString, ShowErrorText,
        results, Search, EnterById)

}  // namespace
