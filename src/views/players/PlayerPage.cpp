/*
 * Shows a player's profile, with his vassals and the actions of bookmarking, chatting and
 * inviting. playerView holds who is shown, and the other methods read the player from it. OnShow
 * switches the profile if needed and then refreshes; while the page is open, state events keep the
 * vassals and the invite status current.
 */
#include "views/players/PlayerPage.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/Subjugator.h"
#include "model/map/BookmarkDataType.h"
#include "model/map/BookmarkState.h"
#include "model/player/MessengerPageParameters.h"
#include "model/player/PlayerState.h"
#include "net/AckStatus.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/RefusalMessage.h"
#include "ui/widgets/SubPages.h"
#include "views/players/LocalPlayerStateView.h"
#include "views/players/PlayerView.h"

MEMBERS(PlayerPage, tabs, playerView, localPlayerView, Vassals, BookmarkPlayer, StartChat,
        InviteToMyAlliance)

using enum GuiPageIdentifier;

void PlayerPage::OnEnable() {
  ListenWhileOpen(PlayerState::_onPlayersUpdated, &PlayerPage::RefreshVassals);
  ListenWhileOpen(AllianceState::OnAllianceUpdated, &PlayerPage::RefreshVassals);
  // He may be invited, or a member.
  for (auto* changed :
       {&AllianceState::OnRequestListUpdated, &AllianceState::OnMemberListUpdated}) {
    ListenWhileOpen(*changed, [this](const Ref<AllianceData>&) { playerView->Refresh(); });
  }
  ListenWhileOpen(tabs->Current.Changed, &PlayerPage::AskForGold);
}

void PlayerPage::OnShow(const GuiPageParameters& parameters) {
  // Without parameters the player's own profile is shown. Parameters of another type leave the
  // present one.
  if (const auto* shown = parameters.As<PlayerPageParameters>()) {
    ShowProfile(shown->PlayerId);
  } else if (!parameters && PlayerState::me) {
    ShowProfile(PlayerState::me->PlayerId);
  }
  // Needed even for the same player, as ShowProfile then returns early.
  OnReturn({});
  // The tab may already be the gold one, in which case no change of tab would ask.
  AskForGold();
  // One profile leads to the next, and back to where the player came from.
  DialogSystem::CullPage(s_dialog_player_profile);
}

void PlayerPage::ShowProfile(const std::string& playerId) {
  // Keeps the open tab when the same profile is shown again; only another player starts at the
  // details.
  if (playerId.empty() || *playerView->PlayerId == playerId) return;
  tabs->Show(PlayerPageTypes::Details);
  playerView->SetPlayer(playerId);
}

void PlayerPage::OnReturn(const GuiPageParameters&) {
  playerView->Refresh();
  RefreshVassals();
}

/// Each time that the player looks there.
void PlayerPage::AskForGold() {
  if (tabs->Current == int(PlayerPageTypes::Gold)) localPlayerView->RequestPurchasedGoldSplit();
}

void PlayerPage::RefreshVassals() {
  const Ref<Player>& player = playerView->Item();
  if (!player) return;
  // A copy, so that the alliance's vassals are added to the list shown and not to the player's
  // own.
  std::vector<Ref<Vassal>> vassals = player->Vassals;
  if (const Ref<AllianceData> alliance = player->Alliance()) {
    vassals.insert(vassals.end(), alliance->Vassals.begin(), alliance->Vassals.end());
  }
  Vassals.SetListValue(std::move(vassals));
}

void PlayerPage::BookmarkPlayer() {
  if (playerView->PlayerId->empty()) return;
  BookmarkState::Instance->PromptAddBookmark(New<BookmarkDataTypePlayer>(playerView->PlayerId),
                                             playerView->PlayerName);
}

void PlayerPage::StartChat() { MessengerPageParameters{playerView->OriginalPlayerName}.Show(); }

void PlayerPage::InviteToMyAlliance() {
  // Holds the player himself, since the page may show someone else by the time the dialog is
  // confirmed or the server answers.
  const Ref<Player> player = playerView->Item();
  if (!player) return;
  const Callback<void(int)> answered{
      this, [this, player](int status) {
        // A refused invitation gets a message with the player's name; other failures go to the
        // general one below.
        if (IsRefused(status)) {
          GeneralInfoDialog::ShowAtOnce(
              {Strings::MENU_INVITE_PLAYER, {Strings::ALLIANCE_INVITE_REFUSED, {player->Name()}}});
        } else if (IsHandled(status) && playerView->Item() == player) {
          DialogSystem::CloseCurrentPage(s_dialog_player_profile);
        } else {
          RefusalMessage::ShowIfRefused(status);
        }
      }};
  ConfirmationDialog::ShowConfirm(
      {.headingText = Strings::MENU_INVITE_PLAYER,
       .infoText = {Strings::ALLIANCE_MEMBER_INVITE_CONFIRM, {player->Name()}},
       .okAction = {kNoOwner,
                    [player, answered] {
                      AllianceState::Instance->InvitePlayerToAlliance(player, PlayerState::me, "",
                                                                      answered);
                    }},
       .okText = Strings::BUTTON_INVITE,
       .cancelText = Strings::BUTTON_LATER});
}
