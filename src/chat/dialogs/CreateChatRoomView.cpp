/*
 * Lets the player fill in a new chat room, invite players by name and send the request. Nearly
 * every change ends in Check, which reads the fields and toggles again and sets the buttons, the
 * marks on invited players and the error text. Two waits run through the code: searched_ holds the
 * name of a player whose search is unanswered, and created_ the name of an accepted room that is
 * still to be shown. The dialog closes in OnCreated, once the request is accepted and the room is
 * known, whichever comes first.
 */
#include "chat/dialogs/TextLength.h"
#include "chat/players/ChatContactView.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Toggle.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/RefusalMessage.h"

namespace {

using Chat::RoomAccess;
using Chat::RoomScope;

/// Whom the player invites, with a mark on those who can't enter such a room.
class InvitedPlayerListView : public DynamicListView<ChatContactView> {
 public:
  RoomScope scope{};
  Event<const Ref<ChatContact>&> onRemove;

 protected:
  // Each row reports its own removal; the list passes it on, so that the dialog needs one handler
  // for all rows.
  void ViewAdded(ChatContactView& view) override {
    view._onRemove += {this, [this](const Ref<ChatContact>& player) { onRemove(player); }};
  }
  // Check sets scope before it calls SetItems, so that rows processed from then on are marked for
  // the kind of room that is chosen now.
  void ProcessView(ChatContactView& view, int) override { view.SetRoomScope(scope); }
};
MEMBERS(InvitedPlayerListView)

/// The player opens a room: its name, what it is for, who can enter it, and who is there at once.
class CreateChatRoomView : public GuiPageContent {
 public:
  Bindable<std::string> ErrorString;
  Bindable<bool> ShowErrorText, IsRequestLegal, IsSending;
  Bindable<bool> AddPlayerEnabled, LocalAllianceExists;

  Handle<InputField> roomNameInputField, descriptionInputField, playerInputField;
  Handle<Toggle> allowRequests, invitesOnly;  ///< otherwise everybody can enter
  Handle<Toggle> forAll, tharnumOnly, allianceOnly;
  Handle<InvitedPlayerListView> invited;

  void AddPlayer();
  void CreateChatRoom();

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  using Players = std::vector<Ref<ChatContact>>;

  RoomAccess Access() const {
    if (invitesOnly->on) return RoomAccess::INVITE;
    return allowRequests->on ? RoomAccess::REQUEST : RoomAccess::OPEN;
  }
  RoomScope Scope() const {
    if (allianceOnly->on) return RoomScope::ALLIANCE;
    return tharnumOnly->on ? RoomScope::THARNUM : RoomScope::GLOBAL;
  }
  // The answer depends on the toggles as they are now, so it is asked for anew at each check and
  // once more when the request is built.
  bool MayEnter(const Ref<ChatContact>& player) const {
    return ChatState::Instance->ValidateContactForNewLocalChatRoomScope(*player, Scope());
  }
  void Invite(Players players);
  void OnPlayersFound(const Chat::SearchPlayersResponse& found);
  Strings ProblemOfTexts() const;
  void Check();
  void ShowError(Strings error);
  void OnCreated(const std::string& name);

  Players players_;
  // Empty means that nothing is awaited.
  std::string searched_, created_;
};
MEMBERS(CreateChatRoomView, ErrorString, ShowErrorText, IsRequestLegal, IsSending, AddPlayerEnabled,
        LocalAllianceExists, roomNameInputField, descriptionInputField, playerInputField,
        allowRequests, invitesOnly, forAll, tharnumOnly, allianceOnly, invited, AddPlayer,
        CreateChatRoom)

void CreateChatRoomView::OnCreate() {
  // Check takes no value from the events, since it reads every field and toggle itself. One
  // callback therefore serves them all.
  const Callback<void()> check{this, &CreateChatRoomView::Check};
  for (const auto& field : {roomNameInputField, descriptionInputField, playerInputField}) {
    field->onValueChanged += {this, [check] { check(); }};
  }
  for (const auto& rule : {allowRequests, invitesOnly, tharnumOnly, allianceOnly}) {
    rule->onValueChanged += {this, [check] { check(); }};
  }
  invited->onRemove += {this, [this](const Ref<ChatContact>& player) {
                          // The change is made on a copy, which Invite then puts in place of the
                          // old list as a whole.
                          Players others = players_;
                          std::erase(others, player);
                          Invite(std::move(others));
                        }};
  // Rooms are joined in other ways, too. While created_ is empty a join has nothing to do with
  // this dialog, and OnCreated compares the name as well.
  ChatState::_onChatRoomJoined += {this, [this](const Ref<ChatRoom>& room) {
                                     if (!created_.empty()) OnCreated(room->ServerName);
                                   }};
}

void CreateChatRoomView::OnEnable() {
  Listen(ChatState::_onUpdateSettings, &CreateChatRoomView::Check);
  Listen(ChatState::_onSearchPlayersResponse, &CreateChatRoomView::OnPlayersFound);
  LocalAllianceExists = bool(AllianceState::me);
  if (!LocalAllianceExists && allianceOnly->on) forAll->on = true;  // he has left it meanwhile
  // Gives up a search from before: OnPlayersFound ignores its answer once searched_ is empty, and
  // Check can enable the button again.
  searched_.clear();
  Check();
}

/// What he has chosen stays while he looks at the other tabs, or a dialog lies over this one.
void CreateChatRoomView::OnShow(const GuiPageParameters&) {
  forAll->on = true;
  // This has to come before Invite, which runs Check, and Check reads IsSending to decide whether
  // a request is legal.
  IsSending = false;
  Invite({});
}

void CreateChatRoomView::Invite(Players players) {
  // players_ is replaced here and nowhere else, so the shown list, the marks and the error text
  // can't fall behind it.
  players_ = std::move(players);
  Check();
}

// The first problem wins, the name before the description. A description below its minimum is no
// problem here. Before the settings have come both lengths are Unknown, which gives NONE, so Check
// has to ask for the settings itself.
Strings CreateChatRoomView::ProblemOfTexts() const {
  const TextLength name = LengthOf(roomNameInputField->text, &Chat::ChatSettings::roomName);
  if (name == TextLength::TooShort) return Strings::CHAT_ROOM_NAME_TOO_SHORT;
  if (name == TextLength::TooLong) return Strings::CHAT_ROOM_NAME_TOO_LONG;
  const auto description = LengthOf(descriptionInputField->text, &Chat::ChatSettings::message);
  if (description == TextLength::TooLong) return Strings::CHAT_DESCRIPTION_TOO_LONG;
  return Strings::NONE;
}

/// Those who can't enter such a room are marked, and left out when it is made.
void CreateChatRoomView::Check() {
  // Check ends by setting or clearing the error text. Whoever wants to show another error must
  // call ShowError after it, or the text is lost.
  const Strings problem = ProblemOfTexts();
  const bool allFit = std::ranges::all_of(
      players_, [this](const Ref<ChatContact>& player) { return MayEnter(player); });
  // If the name needs 3 characters, an empty one is TooShort and the request is illegal, but the
  // player isn't told so before he has typed anything. The message about unfit players can still
  // appear.
  const bool isUntouched = roomNameInputField->text->empty();
  IsRequestLegal = problem == Strings::NONE && ChatState::Settings.has_value() && !IsSending;
  const auto player = LengthOf(playerInputField->text, &Chat::ChatSettings::playerSearch);
  // Unknown isn't Fits, so nobody can be searched for before the settings have come. A search that
  // is still awaited blocks the next one.
  AddPlayerEnabled = player == TextLength::Fits && searched_.empty();
  invited->scope = Scope();
  invited->SetItems(players_);
  if (problem != Strings::NONE && !isUntouched) return ShowError(problem);
  ShowError(allFit ? Strings::NONE : Strings::CHAT_CREATE_ROOM_BAD_PLAYERS);
}

void CreateChatRoomView::ShowError(Strings error) {
  ShowErrorText = error != Strings::NONE;
  ErrorString = ShowErrorText ? StringTable::GetString(error) : "";
}

void CreateChatRoomView::AddPlayer() {
  if (!AddPlayerEnabled) return;
  // Kept before the request goes out, because OnPlayersFound knows its answer by this text, even
  // if the field has changed since.
  searched_ = playerInputField->text;
  AddPlayerEnabled = false;
  ShowError(Strings::NONE);
  // The player who is found comes by _onSearchPlayersResponse. This callback learns only how the
  // request itself fared.
  ChatState::Send(Chat::SearchPlayersRequest{.searchPattern = searched_, .limit = 1},
                  {this, [this](int, int status) {
                     if (IsHandled(status)) return;
                     // Without an answer he may try again.
                     searched_.clear();
                     Check();
                   }});
}

void CreateChatRoomView::OnPlayersFound(const Chat::SearchPlayersResponse& found) {
  // The event brings the answers to other searches as well, so the pattern has to match.
  if (searched_.empty() || found.searchPattern != searched_) return;
  searched_.clear();
  if (found.results.empty()) {
    // Check comes first, as it would otherwise overwrite the message that nobody was found.
    Check();
    return ShowError(Strings::CHAT_SEARCH_NO_RESULTS);
  }
  playerInputField->text = "";
  const ChatState& state = *ChatState::Instance;
  const Ref<ChatContact> player = state.Players.At(found.results.front().playerId.value_or(""));
  if (player == state.LocalPlayer) return ShowError(Strings::CHAT_PLAYER_CANNOT_ADDSELF);
  // Keeps players_ free of duplicates, so that the request names nobody twice.
  if (std::ranges::count(players_, player) > 0) {
    return ShowError(Strings::CHAT_PLAYER_CANNOT_ADDAGAIN);
  }
  Players more = players_;
  more.push_back(player);
  Invite(std::move(more));
}

void CreateChatRoomView::CreateChatRoom() {
  // IsRequestLegal is false while a request is under way, too, so a second press sends nothing.
  if (!IsRequestLegal) return;
  Chat::CreateRoomRequest request{.roomName = roomNameInputField->text,
                                  .roomScope = Scope(),
                                  .roomAccess = Access(),
                                  .welcomeMessage = descriptionInputField->text};
  for (const Ref<ChatContact>& player : players_) {
    if (MayEnter(player)) request.playerIds.push_back(player->Id());
  }
  IsSending = true;
  Check();
  // The name is copied into the callback, since the player may change the field before the answer
  // comes.
  ChatState::Send(request, {this, [this, name = *request.roomName](int, int status) {
                              IsSending = false;
                              Check();
                              if (IsRefused(status)) {
                                return ShowError(Strings::CHAT_ROOM_NAME_ALREADY_EXISTS);
                              }
                              // After a lost line the login has brought it, or it was not made.
                              const bool isThere = bool(ChatState::Instance->GetRoomByName(name));
                              if (IsLost(status) && !isThere) return RefusalMessage::ShowLost();
                              // If the room is there already, its join event came while created_
                              // was empty and was ignored, so OnCreated is called here. If not,
                              // the name waits in created_ for that event.
                              created_ = name;
                              if (isThere) OnCreated(name);
                            }});
}

/// The server may tell of the new room before it acknowledges the request, or after that.
void CreateChatRoomView::OnCreated(const std::string& name) {
  if (name != created_) return;
  created_.clear();
  // The texts are emptied only on success. After a refusal or a lost line they stay, and the
  // player can correct them or try again.
  for (const auto& field : {roomNameInputField, descriptionInputField, playerInputField}) {
    field->text = "";
  }
  ChatState::Instance->ShowRoom(ChatState::Instance->GetRoomByName(name)->Id);
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_new_chatroom);
}

}  // namespace
