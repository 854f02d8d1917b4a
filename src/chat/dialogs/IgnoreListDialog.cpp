/*
 * Lists the muted players, with buttons to see a profile or lift the mute. Showing the dialog
 * requests the list, and the answer replaces Players as a whole. A later change of a mute merely
 * filters the entries that are there. Lifting a mute doesn't touch the list directly: the row goes
 * when ChatState reports the change.
 */
#include "model/chat/ChatState.h"
#include "model/player/PlayerState.h"
#include "ui/lists/DynamicListView.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/widgets/ServerContent.h"

namespace {

/// Somebody of whom the player wants to hear nothing.
class IgnoreListEntryView : public ItemView<Ref<ChatContact>> {
 public:
  Bindable<std::string> PlayerName;

  void Refresh() override {
    ItemView::Refresh();
    if (Item()) PlayerName = Item()->Name();
  }
  void RemoveMute() {
    // The last argument means unmute, so true lifts the mute.
    if (Item()) ChatState::Instance->MutePlayer(Item()->Id(), Item()->Name(), true);
  }
  void ViewProfile() {
    if (Item()) PlayerState::Instance->ShowPlayerProfile(Item()->Player.tharnumPlayerId);
  }
};
MEMBERS(IgnoreListEntryView, PlayerName, RemoveMute, ViewProfile)
LIST(IgnoreListEntryDynamicListView, IgnoreListEntryView)

/// The players whom the player has muted.
class IgnoreListDialog : public GuiPageContent {
 public:
  Handle<ServerContent> content;
  Bindable<std::vector<Ref<ChatContact>>> Players;

 protected:
  void OnEnable() override {
    Listen(ChatState::_onUpdateMuteList, &IgnoreListDialog::UpdateEntries);
    Listen(ChatState::_onPlayerMuteUpdate, &IgnoreListDialog::LeaveOutOthers);
  }
  void OnShow(const GuiPageParameters&) override {
    content->Ask({this, [](const AckHandler& answered) {
                    ChatState::Send(Chat::RequestMutedPlayers(), answered);
                  }});
  }

 private:
  void UpdateEntries(const std::vector<Chat::Player>& muted) {
    std::vector<Ref<ChatContact>> players;
    for (const Chat::Player& player : muted) players.push_back(New<ChatContact>(player));
    Players = std::move(players);
  }
  // This can only take entries away. Somebody who is muted while the dialog is open appears with
  // the next full list.
  void LeaveOutOthers() {
    // The filter works on a copy, and the binding gets the finished list in one assignment.
    std::vector<Ref<ChatContact>> players = Players;
    std::erase_if(players, [](const Ref<ChatContact>& player) {
      return !ChatState::Instance->IsPlayerMuted(player->Id());
    });
    Players = std::move(players);
  }
};
MEMBERS(IgnoreListDialog, content, Players)

}  // namespace
