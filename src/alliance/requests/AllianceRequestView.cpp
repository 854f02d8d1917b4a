/*
 * Fills the view of one request to join or merge, and sends the player's answer to it. Refresh
 * copies the request into the bindables, then works out subjugation, room and permissions in that
 * order, because the last step reads flags that the two before it have set. An answer goes through
 * Send, which tracks it as an open order; OnAnswered then raises Answered or shows the refusal.
 * The view may get another request while a dialog or an answer is pending, so the callbacks hold a
 * copy of theirs and compare it with the current one.
 */
#include "alliance/requests/AllianceRequestView.h"

#include "enums/AlliancePermissions.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/Subjugator.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "texts/StringTable.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"
#include "views/alliance/MyAlliance.h"
#include "views/players/NameOfPlayer.h"

MEMBERS(AllianceRequestView, Name, Message, InvitedByName, LeaderName, About, IsAlliance,
        Invitation, HasInviter, TimeOfRequest, HasTime, IsSubjugated, IsYourVassal, SubjugatorName,
        LocalAllianceIsSubjugated, InsufficientRoomToAccept, CanAcceptRequest, CanRejectRequest,
        CanWithdrawRequest, Busy, ViewRequestDetails, ViewDetails, AcceptRequest, RejectRequest)
LIST(AllianceRequestListView, AllianceRequestView)

namespace {

using Kinds = AllianceRequest::Kinds;

constexpr const char* kNotKnownYet = "---";

Strings NameOf(Kinds kind) {
  switch (kind) {
    case Kinds::Merge:
      return Strings::ALLIANCE_WANTS_TO_MERGE;
    case Kinds::OwnMerge:
      return Strings::ALLIANCE_OWN_MERGE;
    case Kinds::Invitation:
      return Strings::ALLIANCE_INVITED;
    default:
      return Strings::ALLIANCE_WANTS_TO_JOIN;
  }
}

// Joining, merging, rejecting and withdrawing all share this key, whatever message is really sent.
// One open answer therefore makes Busy true for every answer to the same request, while requests
// with other ids stay free.
PlayerOrder AnswerTo(const AllianceRequest& request) {
  return PlayerOrder::Of<Server::AcceptRequestJoinAlliance>(request.Id);
}

}  // namespace

void AllianceRequestView::OnEnable() {
  ItemView::OnEnable();
  Listen(PlayerState::_onPlayersUpdated, &AllianceRequestView::Refresh);
  Listen(AllianceState::OnAllianceUpdated, &AllianceRequestView::Refresh);
  Listen(AllianceState::OnPlayerAllianceUpdated, &AllianceRequestView::Refresh);
  Listen(AllianceState::OnMemberListUpdated, &AllianceRequestView::Refresh);
  // A changed order touches nothing but Busy, so the rest need not be worked out again.
  Listen(PlayerOrder::Changed, &AllianceRequestView::ShowBusy);
}

void AllianceRequestView::Refresh() {
  ItemView::Refresh();
  const AllianceRequest& request = Item();
  // Without an id there is nothing to look up; the bindables keep their last values.
  if (request.Id.empty()) return;
  const std::string name = request.Name();
  Name = name.empty() ? kNotKnownYet : name;
  Message = request.Text;
  About = StringTable::GetString(NameOf(request.Kind));
  InvitedByName = NameOfPlayer(request.InvitedById);
  HasInviter = !InvitedByName->empty();
  IsAlliance = request.IsMerge();
  Invitation = request.Kind == Kinds::Invitation;
  TimeOfRequest = request.Time;
  HasTime = request.Time != 0;
  // The id is an alliance's for a merge and a player's otherwise, so just one of these two lookups
  // is made and the other result stays null.
  const Ref<AllianceData> other =
      IsAlliance ? AllianceState::GetAlliance(request.Id, true) : nullptr;
  const Ref<Player> player = IsAlliance ? nullptr : PlayerState::GetPlayer(request.Id, true);
  LeaderName = other ? NameOfPlayer(other->LeaderPlayerId) : "";
  ShowSubjugation(other ? other->Subjugator : player ? player->Subjugator : nullptr);
  ShowRoom();
  ShowWhatThePlayerMayDo();
  ShowBusy();
}

void AllianceRequestView::ShowBusy() { Busy = AnswerTo(Item()).IsOpen(); }

void AllianceRequestView::ShowSubjugation(const Ref<Subjugator>& subjugator) {
  const Ref<Player>& me = PlayerState::me;
  IsSubjugated = subjugator && !subjugator->Id.empty();
  SubjugatorName = IsSubjugated ? subjugator->Name() : "";
  // The subjugator may be a player or an alliance, so its id is compared with the player's id of
  // the same sort. A player without an alliance can't match by an empty id, as IsSubjugated has
  // ruled that out.
  IsYourVassal = IsSubjugated && me &&
                 subjugator->Id == (subjugator->IsPlayer ? me->PlayerId : me->AllianceId);
  const Ref<AllianceData> own = MyAlliance();
  // No alliance, no subjugator and a subjugator with an empty id all count as free.
  const bool isFree = !own || !own->Subjugator || own->Subjugator->Id.empty();
  LocalAllianceIsSubjugated = Item().Kind == Kinds::Merge && !isFree;
}

void AllianceRequestView::ShowRoom() {
  const Ref<AllianceData> own = MyAlliance();
  const Ref<AllianceData> other =
      IsAlliance ? AllianceState::GetAlliance(Item().Id, false) : nullptr;
  // A player takes one place, an alliance as many as it has members. One that isn't known yet
  // counts as 0, so the flag may change with a later refresh.
  const int newcomers = !IsAlliance ? 1 : other ? other->NoOfMembers() : 0;
  // With room for 50 and 45 members, an alliance of 5 fits (50 < 50 is false) and one of 6 does
  // not (50 < 51).
  InsufficientRoomToAccept =
      own && Item().Kind != Kinds::OwnMerge &&
      own->GetStat(Stats::MaxMembers) < float(own->NoOfMembers() + newcomers);
}

void AllianceRequestView::ShowWhatThePlayerMayDo() {
  const Ref<AllianceMember>& me = AllianceState::me;
  const bool mayAnswer = me && me->MemberPermissions[AlliancePermissions::ManageRecruitment];
  // Own requests are withdrawn and those of others rejected, so at most one of the two flags below
  // is true. Both lead to RejectRequest.
  const bool isOwn = Item().Kind == Kinds::OwnMerge || Invitation;
  CanRejectRequest = mayAnswer && !isOwn;
  CanWithdrawRequest = mayAnswer && isOwn;
  // Only two free alliances can merge. A player is for the server to judge.
  const bool canMerge = !InsufficientRoomToAccept && !IsSubjugated && !LocalAllianceIsSubjugated;
  // For a player the lack of room is shown but doesn't block the button.
  CanAcceptRequest = CanRejectRequest && (!IsAlliance || canMerge);
}

void AllianceRequestView::ViewRequestDetails() {
  DialogSystem::EnqueuePage({GuiPageIdentifier::s_dialog_alliance_request, Item()});
}

void AllianceRequestView::ViewDetails() {
  if (IsAlliance) {
    AllianceState::Instance->ShowAllianceProfilePage(Item().Id);
  } else {
    PlayerState::Instance->ShowPlayerProfile(Item().Id);
  }
}

void AllianceRequestView::AcceptRequest() {
  if (!CanAcceptRequest || Busy) return;
  if (!IsAlliance) {
    return Send(Server::AcceptRequestJoinAlliance{.requestPlayerId = Item().Id});
  }
  // The dialog can stay open while the view moves on to another request. The copy makes sure that
  // the player accepts the one he was asked about; if it has changed, nothing is sent.
  const auto accept = [this, request = Item()] {
    if (Item() == request) Send(Server::AcceptRequestMergeAlliance{.allianceId = request.Id});
  };
  ConfirmationDialog::ShowConfirm({.headingText = Strings::MENU_ALLIANCE,
                                   .infoText = {Strings::ALLIANCE_MERGE_ACCEPT_CONFIRM, {*Name}},
                                   .okAction = {this, accept},
                                   .okText = Strings::BUTTON_ACCEPT,
                                   .cancelText = Strings::BUTTON_LATER});
}

void AllianceRequestView::RejectRequest() {
  if (!(CanRejectRequest || CanWithdrawRequest) || Busy) return;
  // Merges of either direction are removed by one message. A player's request and an invitation
  // are removed as if he were a member, which is why Send first checks that the request still
  // exists.
  if (IsAlliance) return Send(Server::RemoveMergeAllianceRequest{.allianceId = Item().Id});
  Send(Server::RemoveAllianceMember{.removePlayerId = Item().Id});
}

/// To a player who is a member by now, a refusal would be his expulsion.
template <class Answer>
void AllianceRequestView::Send(const Answer& answer) {
  // A request that is gone counts as answered: listeners are told and nothing goes to the server.
  if (!Item().IsStillThere()) return Answered();
  const auto answered = [this, request = Item()](int, int status) { OnAnswered(request, status); };
  GameServer4X::Send(answer, AnswerTo(Item()).UntilAnswered({this, answered}));
}

void AllianceRequestView::OnAnswered(const AllianceRequest& request, int status) {
  if (!(Item() == request)) return;  // the view shows another one by now
  // Even a failed status ends the matter if the request has vanished meanwhile. Otherwise it still
  // stands, and the player learns why he was refused.
  if (IsHandled(status) || !request.IsStillThere()) return Answered();
  RefusalMessage::ShowIfRefused(status);
}
