/*
 * Shows one member of an alliance and works out what the local player may see of him and do to
 * him. Refresh takes the member's own data first, then the rights, and then the details that
 * depend on those rights. The views of a list share its Chosen, which each compares with its own
 * item. The list carries the choice over by player id when it is given new members.
 */
#include "alliance/members/AllianceMemberView.h"

#include "alliance/members/AllianceRoles.h"
#include "core/TimeUtils.h"
#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/AlliancePermissions.h"
#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceData.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/RefusalMessage.h"
#include "views/alliance/MyAlliance.h"

MEMBERS(AllianceMemberView, PlayerId, Name, Power, Rank, CurrentRole, MemberLevelIcon, MemberRank,
        IsChosen, CanViewRank, CanViewLastLogin, IsOnline, TimeSinceLastActive, IsEntrenched,
        IsShielded, IsProtected, ProtectionEndTime, IsTransferring, TransferringRoleString,
        TransferEndTime, CanKick, CanSetMemberLevel, CanSetRank, AvailableMemberLevels, Choose,
        ViewPlayerProfile, ShowPowerBreakdown, OpenMemberLevelSelector, KickMember)
MEMBERS(AllianceMembersListView, Chosen)

using enum AlliancePermissions;

namespace {

// False as long as the local player has no membership, whatever the permission.
bool MayI(AlliancePermissions permission) {
  return AllianceState::me && AllianceState::me->MemberPermissions[permission];
}

// Compares the alliance objects themselves. True implies that AllianceState::me is set, and
// SetLocalAllianceMemberInteractions relies on that.
bool IsOfMyAlliance(const AllianceMember& member) {
  const Ref<AllianceData> alliance = member.Alliance();
  return alliance && AllianceState::me && AllianceState::me->Alliance() == alliance;
}

}  // namespace

void AllianceMemberView::OnEnable() {
  ItemView::OnEnable();
  Listen(PlayerState::_onUpdatePlayerState, [this](const std::string& playerId) {
    if (playerId == *PlayerId) Refresh();
  });
  // This event names no player, so each view has to ask whether it shows the local one.
  Listen(PlayerState::_onUpdatePlayerResources, [this] {
    if (PlayerState::IsMe(*PlayerId)) ShowPlayer();  // his power is one of them
  });
  Listen(AllianceState::OnMemberListUpdated, &AllianceMemberView::Refresh);
  Listen(AllianceState::OnPlayerAllianceUpdated, &AllianceMemberView::Refresh);
  list_ = Object().GetInParents<AllianceMembersListView>();
  // The item is tested first, because an empty view would otherwise equal an empty choice and show
  // as chosen.
  if (list_) Listen(list_->Chosen, [this] { IsChosen = Item() && list_->Chosen == Item(); });
}

void AllianceMemberView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  const AllianceMember& member = *Item();
  PlayerId = member.PlayerId;
  Rank = AllianceRoles::NameOf(member.MemberLevel);
  CurrentRole = member.MemberLevel;
  const auto role = GameDefinitions::AllianceMemberLevels[member.MemberLevel];
  MemberLevelIcon.SetCRC(role ? role->Images[ImageTypes::Icon] : 0);
  MemberRank = member.MemberRank;
  IsChosen = list_ && list_->Chosen == Item();
  // Comes before ShowPlayer, which reads the CanViewRank set here. The other way round, it would
  // judge by the member shown before.
  SetLocalAllianceMemberInteractions();
  ShowPlayer();
  ShowTransfer();
}

// A player not known yet gives an empty name and a power of 0. Name and power are shown for
// members of any alliance; the rest only for the local player's own.
void AllianceMemberView::ShowPlayer() {
  const Ref<Player> player = PlayerState::GetPlayer(*PlayerId, false);
  Name = player ? player->Name() : "";
  Power = player ? player->Power : 0;
  const bool isNear = player && *CanViewRank;
  IsOnline = isNear && MayI(ViewOnlineStatus) && player->IsOnline;
  // Uses the IsOnline just set above. A LastActiveTime of 0 counts as unknown, or else the time
  // since would be reckoned from zero. With 100000 now and 40000 then, the span is 60000 ms, one
  // minute.
  CanViewLastLogin = isNear && !IsOnline && MayI(ViewLastLoggedIn) && player->LastActiveTime != 0;
  TimeSinceLastActive =
      CanViewLastLogin
          ? TimeSpan::FromMilliseconds(double(ServerTime::CurrentTimeMS() - player->LastActiveTime))
          : TimeSpan();
  ShowProtection(isNear ? player.get() : nullptr);
}

// Without a player nothing is protected. A shield goes before an entrenchment, so at most one of
// the two flags is true, and it decides whose end is shown.
void AllianceMemberView::ShowProtection(const Player* player) {
  using Kinds = Player::EntrenchmentDisplayTypes;
  IsShielded = player && player->IsShielded();
  IsEntrenched = player && !IsShielded && player->IsEntrenched();
  IsProtected = IsShielded || IsEntrenched;
  // Leaves the old end time in place; it counts only while IsProtected is true.
  if (!IsProtected) return;
  ProtectionEndTime = player->GetEntrenchmentPhaseEndTime(
      IsShielded ? Kinds::Shield : Kinds::AnyEntrenchment, EntrenchmentPhaseTypes::Active);
}

// Needs an item, which Refresh has checked.
void AllianceMemberView::ShowTransfer() {
  const Ref<AllianceData> alliance = Item()->Alliance();
  const auto* transfer = alliance ? alliance->GetRoleTransfer(*PlayerId) : nullptr;
  IsTransferring = transfer != nullptr;
  TransferringRoleString = transfer ? AllianceRoles::NameOf(transfer->targetRole) : "";
  if (transfer) TransferEndTime = TimeUtils::FromUnixTime(transfer->endTime);
}

void AllianceMemberView::SetLocalAllianceMemberInteractions() {
  const AllianceMember& member = *Item();
  const bool isNear = IsOfMyAlliance(member);
  CanViewRank = isNear;
  const Ref<AllianceMember>& me = AllianceState::me;
  // A greater number is a lower rank: with 2 the local player outranks a member with 4, but not
  // another with 2. The test of isNear has to come first, as me may be null without it.
  const bool isOutranked = isNear && member.MemberRank > me->MemberRank;
  const bool isOther = isNear && member.PlayerId != me->PlayerId;
  CanKick = isOther && isOutranked && MayI(ManageRecruitment);
  CanSetRank = isOther && isOutranked && MayI(AssignRanksFourAndBelow);
  std::vector<AllianceMemberLevels> roles;
  // A leader is offered roles for every member of his alliance, himself included. Anyone else is
  // offered them only for those he outranks, and in both cases only roles that he may give.
  if (isOutranked || (isNear && me->MemberLevel == AllianceMemberLevels::Leader)) {
    std::ranges::copy_if(AllianceRoles::All(), std::back_inserter(roles),
                         &AllianceRoles::LocalPlayerMayGive);
  }
  // Has to be read before the roles are moved away in the next line.
  CanSetMemberLevel = !roles.empty();
  AvailableMemberLevels.SetListValue(std::move(roles));
}

void AllianceMemberView::Choose() {
  if (list_) list_->Chosen = Item();
}

void AllianceMemberView::ViewPlayerProfile() {
  if (Item()) PlayerState::Instance->ShowPlayerProfile(*PlayerId);
}

void AllianceMemberView::ShowPowerBreakdown() {
  if (Item()) PlayerState::Instance->ShowPowerBreakdown(*PlayerId);
}

void AllianceMemberView::OpenMemberLevelSelector() {
  if (!Item()) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_alliance_assign_rank,
                          AllianceRankAssignDialogParameters{
                              .PlayerId = PlayerId, .PlayerName = Name, .PlayerRank = MemberRank}});
}

void AllianceMemberView::SetMemberLevel(AllianceMemberLevels role) {
  if (Item()) AllianceRoles::Give(*Item(), role);
}

void AllianceMemberView::KickMember() {
  if (!Item()) return;
  // Holds a copy of the id and nothing of the view, so it still works on the same member when the
  // view has changed or gone before the player confirms.
  const auto kick = [id = *PlayerId] {
    const auto order = PlayerOrder::Of<Server::RemoveAllianceMember>(id);
    // While an earlier request to remove the same member is open, confirming again sends nothing.
    if (order.IsOpen()) return;
    // Looks the alliance up when asked, not when sent; a missing alliance doesn't count as the
    // member being gone. The spinner is shared between copies of this check and lives until the
    // last of them is dropped.
    const auto isGone = [id, wait = std::make_shared<AnswerSpinner>()] {
      const Ref<AllianceData> alliance = MyAlliance();
      return alliance && !alliance->GetMember(id);
    };
    GameServer4X::Send(Server::RemoveAllianceMember{.removePlayerId = id},
                       order.UntilAnswered(RefusalMessage::Unless({kNoOwner, isGone})));
  };
  ConfirmationDialog::ShowConfirm({.headingText = Strings::MENU_CONFIRM_KICK_MEMBER,
                                   .infoText = {Strings::ALLIANCE_KICK_CONFIRM, {*Name}},
                                   .okAction = {kNoOwner, kick},
                                   .okText = Strings::BUTTON_EXPEL,
                                   .cancelText = Strings::BUTTON_LATER});
}

void AllianceMembersListView::SetItems(const std::vector<Ref<AllianceMember>>& members) {
  DynamicListView::SetItems(members);
  // The new list may hold other objects for the same members, so the choice is found again by id.
  // If that member has left, the first one takes his place, and an empty list leaves nobody
  // chosen.
  const std::string chosen = *Chosen ? (*Chosen)->PlayerId : "";
  const auto same =
      std::ranges::find(Items(), chosen, [](const auto& one) { return one->PlayerId; });
  if (same != Items().end()) {
    Chosen = *same;
  } else {
    Chosen = Items().empty() ? nullptr : Items().front();
  }
}
