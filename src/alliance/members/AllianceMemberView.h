#pragma once

#include "engine/assets/Sprite.h"
#include "model/alliance/AllianceMember.h"
#include "ui/lists/DynamicListView.h"

class AllianceMembersListView;
class Player;
enum class AllianceMemberLevels : std::int32_t;

/// For s_dialog_alliance_assign_rank.
struct AllianceRankAssignDialogParameters {
  std::string PlayerId, PlayerName;
  int PlayerRank = 0;
  bool operator==(const AllianceRankAssignDialogParameters&) const = default;
};

/// A member of an alliance, and what the local player may do with him in his own. What he confirms
/// is about the member of whom he was asked, whoever the view shows by then.
class AllianceMemberView : public ItemView<Ref<AllianceMember>> {
 public:
  Bindable<std::string> PlayerId, Name;  // the name is empty until the server has told it
  Bindable<int> Power;
  Bindable<std::string> Rank;  ///< the name of his role
  Bindable<AllianceMemberLevels> CurrentRole;
  BindableAsset<Sprite> MemberLevelIcon;
  Bindable<int> MemberRank;
  Bindable<bool> IsChosen;  ///< in his list

  // What members see of each other.
  Bindable<bool> CanViewRank;
  Bindable<bool> CanViewLastLogin;  ///< of who isn't online
  Bindable<bool> IsOnline;
  Bindable<TimeSpan> TimeSinceLastActive;
  Bindable<bool> IsEntrenched, IsShielded, IsProtected;  ///< the last: one of the two
  Bindable<DateTime> ProtectionEndTime;
  Bindable<bool> IsTransferring;  ///< another role is on its way to him
  Bindable<std::string> TransferringRoleString;
  Bindable<DateTime> TransferEndTime;

  // What the local player may do.
  Bindable<bool> CanKick, CanSetMemberLevel, CanSetRank;
  Bindable<std::vector<AllianceMemberLevels>> AvailableMemberLevels;

  void Refresh() override;

  // What buttons do.
  void Choose();
  void ViewPlayerProfile();
  void ShowPowerBreakdown();
  void OpenMemberLevelSelector();
  void SetMemberLevel(AllianceMemberLevels role);
  void KickMember();

 protected:
  void OnEnable() override;

 private:
  void ShowPlayer();
  void ShowProtection(const Player* player);
  void ShowTransfer();
  /// As far as the local player is of the same alliance.
  void SetLocalAllianceMemberInteractions();

  Handle<AllianceMembersListView> list_;
};

/// Members in the order that they are given in. One of them is chosen, as long as there are any.
class AllianceMembersListView : public DynamicListView<AllianceMemberView> {
 public:
  Bindable<Ref<AllianceMember>> Chosen;

  void SetItems(const std::vector<Ref<AllianceMember>>& members) override;
};
