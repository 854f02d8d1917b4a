#pragma once

#include "alliance/requests/AllianceRequest.h"
#include "engine/objects/Bindable.h"
#include "model/alliance/AllianceData.h"

class SubPages;

/// Who belongs to the player's alliance and who wants to, for the lists of its page. It works while
/// the page is shown.
class AllianceMenuMembers : public Component {
 public:
  enum class AllianceMemberSubPages { Roster, Roles, PendingRequests, Vassals, Leaderboard };

  Handle<SubPages> tabs;  ///< in the order of AllianceMemberSubPages

  Bindable<std::vector<Ref<AllianceMember>>> MemberList;  ///< by rank, then by name
  Bindable<std::vector<AllianceMemberLevels>> Roles;
  Bindable<std::vector<AllianceRequest>> Requests;
  Bindable<std::vector<Ref<Vassal>>> Vassals;

 protected:
  void OnEnable() override;

 private:
  void RefreshData();
  void LeaveRequestsWithRank();
  void MarkRequestsAsSeen();

  int localPlayerMemberRank_ = 0;
};
