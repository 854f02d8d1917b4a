#pragma once

#include "model/alliance/AllianceData.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

enum class AllianceJoinPrerequisites : std::int32_t;

/// An alliance wherever players see one: what it is like, and what the local player may do about
/// it. What he confirms goes to the alliance of which he was asked, whatever the view shows by
/// then.
class AllianceView : public NetworkItemView<ItemView<Ref<AllianceData>>> {
 public:
  // What it is like.
  Bindable<std::string> Name, TagLine, Bio;
  Bindable<bool> IsGone;  // the server knows no such alliance
  Bindable<Languages> Language;
  Bindable<std::string> Leader;  // the name is empty until the server has told it
  Bindable<int> NoOfMembers, NoOfVassals, NoOfRequests;
  Bindable<bool> IsAllianceFull;  // so is one that tells no limit
  Bindable<float> TradeEfficiencyBonus;
  Bindable<int> Wisdom;
  Bindable<bool> IsSubjugated;
  Bindable<std::string> SubjugatorName;
  Bindable<DateTime> SubjugationSelfProtectionEndTime, SubjugationAlliesProtectionEndTime;
  Bindable<DateTime> SacrificeCaptureStartTime;

  // Whom it takes.
  Bindable<std::string> RecruitStatus;
  Bindable<AllianceRecruitStatuses> RecruitStatusEnum;
  Bindable<std::string> JoinPrerequisiteType, JoinPrerequisiteValue;  // the first one
  Bindable<AllianceJoinPrerequisites> JoinPrerequisiteEnum;

  // The local player and the alliance.
  Bindable<bool> IsMyAlliance;
  Bindable<bool> PlayerMeetsJoinRequirements;
  Bindable<bool> PlayerCanInstantJoin, PlayerCanRequestToJoin, PlayerCanRequestToMerge;
  Bindable<bool> CanRequest;  // one of the two last
  Bindable<bool> MayAsk;      // for a merge his own castle counts for nothing
  Bindable<bool> PlayerHasRequestedToJoin, PlayerHasRequestedToMerge, PlayerHasBeenInvitedToJoin;
  Bindable<std::string> PlayerInviterName;
  Bindable<bool> CanTakeRequestBack;  // unlike an invitation, which he refuses
  Bindable<bool> PlayerCanLeaveAlliance;

  void Refresh() override;
  /// By their place in the ranking.
  int CompareTo(const AllianceView* other) const;

  // What buttons do.
  void ViewAlliance();
  void ViewLeader();
  void ViewSubjugator();
  void ManageAlliance();
  void ShowPowerBreakdown();
  void InitiateAllianceTeleport();
  /// Writes to the leader.
  void OnPMAllianceLord();
  /// To join, to ask for it, or to merge the player's own alliance into this one: what he can do.
  void OpenJoinDialog();
  void OpenInstantJoinDialog();
  void OpenMergeConfirmDialog();
  void AcceptInviteToJoin();
  /// Of the player and of his alliance.
  void CancelRequest();
  /// Whoever has only asked or is invited is not asked again.
  void LeaveAlliance();

 protected:
  void OnEnable() override;

 private:
  void Clear();
  void ShowProfile(const AllianceData& alliance);
  void ShowSubjugation(const AllianceData& alliance);
  void ShowJoinPrerequisite(const AllianceData& alliance);
  void ShowRequests(const AllianceData& alliance);
  void ShowWhatThePlayerMayDo(const AllianceData& alliance);
};
