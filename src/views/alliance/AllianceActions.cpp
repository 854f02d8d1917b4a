// What the buttons of an alliance do.
#include "definitions/GameDefinitions.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/AllianceRecruitStatuses.h"
#include "enums/ErrorTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "enums/Teleports.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/Subjugator.h"
#include "model/bases/TeleportState.h"
#include "model/player/MessengerPageParameters.h"
#include "model/player/PlayerState.h"
#include "net/AckStatus.h"
#include "ui/formatting/TimeFormatting.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GlobalSpinner.h"
#include "views/alliance/AllianceView.h"

namespace {

using enum GuiPageIdentifier;

/// Not about the view, which may show another alliance by the time of the answer.
void Ask(Strings question, const Ref<AllianceData>& alliance, Strings deed,
         void (*confirmed)(const std::string& allianceId)) {
  // The alliance must not be null; callers check that first. Its id is copied into the callback,
  // which has no owner, so the answer works even after the view is gone. `confirmed` is a plain
  // function pointer, which is why Join, Merge and Leave take nothing but the id.
  ConfirmationDialog::ShowConfirm(
      {.headingText = Strings::MENU_ALLIANCE,
       .infoText = {question, {alliance->AllianceName}},
       .okAction = {kNoOwner, [confirmed, id = alliance->AllianceId] { confirmed(id); }},
       .okText = deed,
       .cancelText = Strings::BUTTON_LATER});
}

void Join(const std::string& allianceId) {
  // The callback holds the spinner, so it lasts until the callback is destroyed and not just until
  // this function returns. Copies of the callback share the one spinner through the shared_ptr.
  AllianceState::Instance->RequestJoinAlliance(
      allianceId, "", true, {kNoOwner, [wait = std::make_shared<AnswerSpinner>()](int status) {
                               // A summary of an alliance that is not there any more is closed
                               // before the player is told of the refusal.
                               if (status == int(ErrorTypes::ALLIANCE_NOT_FOUND)) {
                                 DialogSystem::ClosePages({s_dialog_alliance_summary});
                               }
                               AllianceState::TellIfRefused(status);
                             }});
}

void Merge(const std::string& allianceId) {
  AllianceState::Instance->RequestMergeAlliance(allianceId, "", &AllianceState::TellIfRefused);
}

void Leave(const std::string& allianceId) {
  AllianceState::Instance->LeaveAlliance(
      allianceId, {kNoOwner, [wait = std::make_shared<AnswerSpinner>()](int status) {
                     // A refusal ends here and leaves both pages open; they close only once the
                     // request has been handled.
                     if (!IsHandled(status)) return AllianceState::TellIfRefused(status);
                     DialogSystem::CloseCurrentPage(s_dialog_alliance_manage);
                     DialogSystem::CloseCurrentPage(s_dialog_alliance_summary);
                   }});
}

}  // namespace

void AllianceView::ViewAlliance() { AllianceState::Instance->ShowAllianceProfilePage(Item()); }

void AllianceView::ViewLeader() {
  if (Item()) PlayerState::Instance->ShowPlayerProfile(Item()->LeaderPlayerId, false);
}

void AllianceView::ViewSubjugator() {
  // An alliance need not have a subjugator, so both are tested.
  if (Item() && Item()->Subjugator) Item()->Subjugator->ShowProfile(false);
}

void AllianceView::ManageAlliance() {
  if (Item()) DialogSystem::ShowPage({s_dialog_alliance_manage, AlliancePageParameters{Item()}});
}

void AllianceView::ShowPowerBreakdown() {
  if (Item()) AllianceState::Instance->ShowPowerBreakdown(Item()->AllianceId);
}

void AllianceView::InitiateAllianceTeleport() {
  // The request carries no alliance, so it makes sense only from the view of the player's own.
  if (!IsMyAlliance) return;
  TeleportState::Instance->InitiateTeleportModeRequest(Teleports::AllianceTeleport);
}

void AllianceView::OnPMAllianceLord() {
  if (!Item()) return;
  const Ref<Player> leader = PlayerState::GetPlayer(Item()->LeaderPlayerId, true);
  // The leader may not be found, and then no messenger opens.
  if (leader) MessengerPageParameters{leader->OriginalName()}.Show();
}

// Chooses one of three ways to join, and the order matters: a player who can ask for a merge gets
// that question even where the alliance is open to everyone. Otherwise an open alliance asks for a
// plain confirmation, and the rest lead to the join page.
void AllianceView::OpenJoinDialog() {
  if (!Item()) return;
  if (PlayerCanRequestToMerge) return OpenMergeConfirmDialog();
  if (RecruitStatusEnum == AllianceRecruitStatuses::Open) return OpenInstantJoinDialog();
  DialogSystem::ShowPage({s_dialog_alliance_join, AlliancePageParameters{Item()}});
}

void AllianceView::OpenInstantJoinDialog() {
  if (Item()) Ask(Strings::ALLIANCE_MEMBER_JOIN_CONFIRM, Item(), Strings::BUTTON_JOIN, &Join);
}

void AllianceView::OpenMergeConfirmDialog() {
  if (Item()) Ask(Strings::ALLIANCE_MERGE_REQUEST_CONFIRM, Item(), Strings::BUTTON_ASK, &Merge);
}

void AllianceView::AcceptInviteToJoin() {
  if (!Item()) return;
  // Remembered when the request is sent, so that the answer names this page and not one opened in
  // the meantime. None means there was no page to close.
  const GuiPageIdentifier shown = DialogSystem::CurrentlyOpenPage();
  AllianceState::Instance->AcceptInviteToJoin(Item()->AllianceId,
                                              {kNoOwner, [shown](int status) {
                                                 AllianceState::TellIfRefused(status);
                                                 // The player is told of a refusal first; the page
                                                 // then stays open.
                                                 if (!IsHandled(status) || shown == None) return;
                                                 DialogSystem::CloseCurrentPage(shown);
                                               }});
}

void AllianceView::CancelRequest() {
  if (!Item()) return;
  // The id and the merge flag are copied before the first request goes out, so the second does not
  // depend on what the first does to the view. Both requests are sent if both flags are set.
  const std::string id = Item()->AllianceId;
  const bool hasAskedToMerge = PlayerHasRequestedToMerge;
  const AllianceState::Answered answered = &AllianceState::TellIfRefused;
  if (PlayerHasRequestedToJoin) AllianceState::Instance->CancelJoinRequest(id, answered);
  if (hasAskedToMerge) AllianceState::Instance->CancelMergeRequest(id, answered);
}

// Sorts the player by his standing before anything is sent. A viewer has nothing to leave, a
// leader with other members gets an error, an applicant withdraws without being asked, and the
// others must confirm.
void AllianceView::LeaveAlliance() {
  if (!Item() || !PlayerState::me) return;
  const AllianceData& alliance = *Item();
  const std::string& me = PlayerState::me->PlayerId;
  const AllianceMemberLevels level = AllianceData::GetAllianceMemberLevel(Item(), me);
  if (level == AllianceMemberLevels::Viewer) return;
  // A leader who is the only member may go: with 1 member he reaches the question below, with 2 he
  // is stopped here.
  if (alliance.LeaderPlayerId == me && alliance.NoOfMembers() > 1) {
    return GeneralInfoDialog::ShowAtOnce(
        {Strings::MENU_ALLIANCE, Strings::ALLIANCE_LEADER_LEAVE_ERROR});
  }
  if (level == AllianceMemberLevels::Request) return Leave(alliance.AllianceId);
  const TimeSpan wait = TimeSpan::FromSeconds(
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::AllianceJoinCooldownDurationSeconds));
  OptionallyLocalisedString question = Strings::ALLIANCE_LEAVE_CONFIRM;
  // A cooldown of 3600 seconds puts a wait of one hour into the warning; with 0 the plain question
  // stays.
  if (wait > TimeSpan()) {
    question = {Strings::ALLIANCE_LEAVE_WARNING,
                {TimeFormatting::LocaliseDuration(wait, {.useLongStrings = true})}};
  }
  // `alliance` is only a reference into the item, so the callback takes a copy of the id to use
  // when the player answers.
  ConfirmationDialog::ShowConfirm(
      {.headingText = Strings::MENU_ALLIANCE,
       .infoText = question,
       .okAction = {kNoOwner, [id = alliance.AllianceId] { Leave(id); }},
       .okText = Strings::BUTTON_LEAVE,
       .cancelText = Strings::BUTTON_STAY});
}
