/*
 * Turns an alliance's record into bindable values: its profile, its subjugation, its first join
 * requirement, and what the local player may do about it. Refresh fills them in a fixed order,
 * because later steps read cells that earlier ones set: the player's options build on
 * IsAllianceFull from the profile and on the membership and request flags. Events about the
 * player's own alliance and about players run the same refresh. Without an item or a local player
 * the view is cleared instead.
 */
#include "views/alliance/AllianceView.h"

#include <cmath>

#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/AllianceJoinPrerequisites.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/AllianceRecruitStatuses.h"
#include "enums/LabelTypes.h"
#include "enums/Languages.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/Subjugator.h"
#include "model/player/PlayerState.h"
#include "texts/StringTable.h"
#include "views/ClearMissing.h"
#include "views/players/NameOfPlayer.h"

MEMBERS(AllianceView, Name, IsGone, TagLine, Bio, Language, Leader, NoOfMembers, NoOfVassals,
        NoOfRequests, IsAllianceFull, TradeEfficiencyBonus, Wisdom, IsSubjugated, SubjugatorName,
        SubjugationSelfProtectionEndTime, SubjugationAlliesProtectionEndTime,
        SacrificeCaptureStartTime, RecruitStatus, RecruitStatusEnum, JoinPrerequisiteType,
        JoinPrerequisiteValue, JoinPrerequisiteEnum, IsMyAlliance, PlayerMeetsJoinRequirements,
        MayAsk, PlayerCanInstantJoin, PlayerHasRequestedToJoin, PlayerHasRequestedToMerge,
        PlayerHasBeenInvitedToJoin, PlayerInviterName, CanTakeRequestBack, PlayerCanLeaveAlliance,
        CanRequest, ViewAlliance, ViewLeader, ViewSubjugator, ManageAlliance, ShowPowerBreakdown,
        InitiateAllianceTeleport, OnPMAllianceLord, OpenJoinDialog, OpenInstantJoinDialog,
        OpenMergeConfirmDialog, AcceptInviteToJoin, CancelRequest, LeaveAlliance)
LIST(AllianceListView, AllianceView)

namespace {

// A kind without a definition reads as the generic text for none.
std::string TextOf(AllianceJoinPrerequisites kind) {
  const auto definition = GameDefinitions::AllianceJoinPrerequisites[kind];
  return definition ? definitions::GetString(definition->Labels, LabelTypes::Name)
                    : StringTable::GetString(Strings::GENERIC_NONE);
}

}  // namespace

void AllianceView::OnEnable() {
  NetworkItemView::OnEnable();
  Listen(AllianceState::OnPlayerAllianceUpdated, &AllianceView::Refresh);
  Listen(AllianceState::OnPlayerJoinedAlliance, &AllianceView::Refresh);
  Listen(AllianceState::OnPlayerLeftAlliance, &AllianceView::Refresh);
  // This event tells of other alliances too, so the refresh runs only if the updated one is the
  // subjugator of the one shown.
  Listen(AllianceState::OnAllianceUpdated, [this](const Ref<AllianceData>& updated) {
    const Ref<::Subjugator> holder = Item() ? Item()->Subjugator : nullptr;
    if (holder && holder->Equals(*updated)) Refresh();  // his name
  });
  Listen(PlayerState::_onPlayersUpdated, &AllianceView::Refresh);  // also names
}

void AllianceView::Refresh() {
  NetworkItemView::Refresh();
  // The steps below dereference both without another check.
  if (!Item() || !PlayerState::me) return Clear();
  const AllianceData& alliance = *Item();
  ShowProfile(alliance);
  ShowSubjugation(alliance);
  ShowJoinPrerequisite(alliance);
  ShowRequests(alliance);
  ShowWhatThePlayerMayDo(alliance);
}

// IsGone goes false too: having no item is not the same as having an alliance without a name.
void AllianceView::Clear() {
  for (auto* text :
       {&Name, &TagLine, &Bio, &Leader, &SubjugatorName, &RecruitStatus, &PlayerInviterName}) {
    *text = "";
  }
  for (auto* flag :
       {&IsMyAlliance, &IsSubjugated, &PlayerCanInstantJoin, &PlayerCanRequestToJoin,
        &PlayerCanRequestToMerge, &PlayerHasRequestedToJoin, &PlayerHasRequestedToMerge, &IsGone,
        &PlayerHasBeenInvitedToJoin, &CanTakeRequestBack, &PlayerCanLeaveAlliance, &CanRequest}) {
    *flag = false;
  }
  NoOfMembers = 0;
  Language = Languages();
  TradeEfficiencyBonus = 0;
}

void AllianceView::ShowProfile(const AllianceData& alliance) {
  ClearMissing(Labels, alliance.GetLabels());
  PopulateLabels(alliance.GetLabels());
  // Stats that this alliance lacks would otherwise keep the values of the one shown before.
  ClearMissing(Stats, alliance.GetStats());
  for (const auto& [stat, value] : alliance.GetStats()) Stats[stat] = std::floor(value);
  Name = alliance.AllianceName;
  // While a request is running, an empty name may only mean that the answer is still awaited, so
  // it counts as gone only once the network is idle.
  IsGone = Name->empty() && !NetworkBusy;
  TagLine = alliance.tagLine;
  Bio = alliance.bio;
  Language = alliance.Language;
  Leader = NameOfPlayer(alliance.LeaderPlayerId);
  NoOfMembers = alliance.NoOfMembers();
  NoOfVassals = alliance.NoOfVassals();
  NoOfRequests = alliance.NoOfRequests();
  // Needs the member count and the stats set above. With a limit of 50, 50 members are full and 49
  // are not; a missing limit reads as 0 and so counts as full.
  IsAllianceFull = float(NoOfMembers) >= Stats[::Stats::MaxMembers];
  TradeEfficiencyBonus = alliance.TradeEfficiencyBonus;
  Wisdom = alliance.Wisdom;
  RecruitStatus = alliance.RecruitStatusString();
  RecruitStatusEnum = alliance.RecruitStatus;
}

void AllianceView::ShowSubjugation(const AllianceData& alliance) {
  // A subjugator with an empty id counts as none.
  IsSubjugated = alliance.Subjugator && !alliance.Subjugator->Id.empty();
  SubjugatorName =
      IsSubjugated ? alliance.Subjugator->Name() : StringTable::GetString(Strings::GENERIC_NONE);
  SubjugationSelfProtectionEndTime = alliance.SubjugationSelfProtectionEndTime;
  SubjugationAlliesProtectionEndTime = alliance.SubjugationAlliesProtectionEndTime;
  SacrificeCaptureStartTime = alliance.SacrificeCaptureStartTime;
}

void AllianceView::ShowJoinPrerequisite(const AllianceData& alliance) {
  const bool hasAny = !alliance.JoinPrerequisites.empty();
  // Without any requirement a default record stands in, and the kind is then set to None outright
  // instead of being read from that record.
  const Server::Prerequisite first =
      hasAny ? alliance.JoinPrerequisites.front() : Server::Prerequisite();
  const auto kind =
      hasAny ? AllianceJoinPrerequisites(first.prerequisiteType) : AllianceJoinPrerequisites::None;
  JoinPrerequisiteEnum = kind;
  JoinPrerequisiteType = TextOf(kind);
  JoinPrerequisiteValue = std::to_string(first.level);
}

void AllianceView::ShowRequests(const AllianceData& alliance) {
  const Player& me = *PlayerState::me;
  IsMyAlliance = alliance.AllianceId == me.AllianceId;
  // An invitation is kept as a request too, marked by its Invitation flag, so this is also true
  // for a player who was invited.
  PlayerHasRequestedToJoin =
      AllianceData::GetAllianceMemberLevel(Item(), me.PlayerId) == AllianceMemberLevels::Request;
  // The first test keeps a player without an alliance from being looked up by an empty id.
  PlayerHasRequestedToMerge = !me.AllianceId.empty() && alliance.HasMergeInRequest(me.AllianceId);
  const Ref<AllianceMemberRequest> request =
      PlayerHasRequestedToJoin ? alliance.GetRequest(me.PlayerId) : nullptr;
  PlayerHasBeenInvitedToJoin = request && request->Invitation;
  // A merge request can be taken back while it stands, the player's own entry only if he asked
  // himself.
  CanTakeRequestBack =
      PlayerHasRequestedToMerge || (PlayerHasRequestedToJoin && !PlayerHasBeenInvitedToJoin);
  // The request cannot be null here, as the flag is true only if one was found.
  PlayerInviterName = PlayerHasBeenInvitedToJoin ? NameOfPlayer(request->InvitedById) : "";
}

void AllianceView::ShowWhatThePlayerMayDo(const AllianceData& alliance) {
  using enum AllianceRecruitStatuses;
  const Player& me = *PlayerState::me;
  const Ref<AllianceData> own = me.Alliance();
  // Reads the flags that ShowRequests sets, so that has to run first.
  const bool isInvolved = IsMyAlliance || PlayerHasRequestedToMerge || PlayerHasRequestedToJoin;
  // A full alliance offers neither way in: with 50 of 50 members, both joining at once and asking
  // are off.
  const bool mayJoin = !own && !isInvolved && !IsAllianceFull && !me.IsOnAllianceJoinCooldown();
  PlayerCanInstantJoin = mayJoin && alliance.RecruitStatus == Open;
  PlayerCanRequestToJoin = mayJoin && alliance.RecruitStatus == ByRequest;
  // The level is looked up in the player's own alliance, not in the one shown.
  const bool isLeader =
      AllianceData::GetAllianceMemberLevel(own, me.PlayerId) == AllianceMemberLevels::Leader;
  // Not again while a request is on its way.
  PlayerCanRequestToMerge =
      isLeader && !isInvolved && alliance.RecruitStatus != Closed && !NetworkBusy;
  PlayerCanLeaveAlliance = own && IsMyAlliance && !NetworkBusy;
  PlayerMeetsJoinRequirements = AllianceState::ValidatelocalPlayerMeetsJoinRequirements(alliance);
  CanRequest = PlayerCanRequestToJoin || PlayerCanRequestToMerge;
  MayAsk = PlayerCanRequestToMerge || PlayerMeetsJoinRequirements;
}

// A null view ranks after this one; if either view lacks an item, the two count as equal.
int AllianceView::CompareTo(const AllianceView* other) const {
  if (!other) return -1;
  return Item() && other->Item() ? AllianceData::Compare(*Item(), *other->Item()) : 0;
}
