/*
 * Fills the lists of members, roles, requests and vassals for the page of the player's alliance
 * and keeps them current while it is open. News about alliances and players leads to RefreshData,
 * which rebuilds all four lists. It also moves the player off the requests when his own rank has
 * changed, and marks the requests as seen if he is looking at them. Turning to another tab does
 * only the marking.
 */
#include "alliance/members/AllianceRoles.h"
#include "alliance/requests/AllianceRequest.h"
#include "engine/language/Collation.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Bindable.h"
#include "model/alliance/AllianceData.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/widgets/SubPages.h"
#include "views/alliance/MyAlliance.h"
#include "views/players/NameOfPlayer.h"

namespace {

/// Who belongs to the player's alliance and who wants to, for the lists of its page.
class AllianceMenuMembers : public GuiPageContent {
 public:
  // The numbers matter: tabs->Current is compared with PendingRequests, which is 2, so a page put
  // in before it has to be put into the tabs at the same place.
  enum class AllianceMemberSubPages { Roster, Roles, PendingRequests, Vassals, Leaderboard };

  Handle<SubPages> tabs;  ///< in the order of AllianceMemberSubPages

  Bindable<std::vector<Ref<AllianceMember>>> MemberList;  ///< by rank, then by name
  Bindable<std::vector<AllianceMemberLevels>> Roles;
  Bindable<std::vector<AllianceRequest>> Requests;
  Bindable<std::vector<Ref<Vassal>>> Vassals;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;

 private:
  void RefreshData();
  void LeaveRequestsWithRank();
  void MarkRequestsAsSeen();

  // The rank at the last refresh, by which LeaveRequestsWithRank notices a change.
  int localPlayerMemberRank_ = 0;
};

}  // namespace

MEMBERS(AllianceMenuMembers, tabs, MemberList, Roles, Requests, Vassals)

namespace {

// Looks each name up once, before sorting, so that the comparison works on fixed names. Rank 1
// comes before rank 2, as the difference is negative, and equal ranks are ordered by Collate.
std::vector<Ref<AllianceMember>> ByRankAndName(const AllianceData& alliance) {
  std::vector<std::pair<std::string, Ref<AllianceMember>>> named;
  for (const Ref<AllianceMember>& one : alliance.GetMemberList()) {
    named.emplace_back(NameOfPlayer(one->PlayerId), one);
  }
  StableSort(named, [](const auto& a, const auto& b) {
    const int byRank = a.second->MemberRank - b.second->MemberRank;
    return byRank != 0 ? byRank : Collate(a.first, b.first);
  });
  std::vector<Ref<AllianceMember>> members;
  for (const auto& [name, member] : named) members.push_back(member);
  return members;
}

}  // namespace

void AllianceMenuMembers::OnEnable() {
  // Passes on only news about the alliance that the local player belongs to.
  const auto refreshOwn = [this](const Ref<AllianceData>& alliance) {
    if (AllianceState::me && AllianceState::me->Alliance() == alliance) RefreshData();
  };
  ListenWhileOpen(AllianceState::OnPlayerAllianceUpdated, &AllianceMenuMembers::RefreshData);
  ListenWhileOpen(AllianceState::OnMemberListUpdated, refreshOwn);
  ListenWhileOpen(AllianceState::OnRequestListUpdated, refreshOwn);
  // Of others, too, and with their names.
  ListenWhileOpen(AllianceState::OnAllianceUpdated, &AllianceMenuMembers::RefreshData);
  ListenWhileOpen(PlayerState::_onPlayersUpdated, &AllianceMenuMembers::RefreshData);
  ListenWhileOpen(tabs->Current.Changed, &AllianceMenuMembers::MarkRequestsAsSeen);
}

void AllianceMenuMembers::OnShow(const GuiPageParameters&) {
  // Has to come before RefreshData. Otherwise a rank that changed while the page was closed would
  // count as a change now and take him off the requests.
  localPlayerMemberRank_ = AllianceState::me ? AllianceState::me->MemberRank : 0;
  RefreshData();
}

void AllianceMenuMembers::RefreshData() {
  const Ref<AllianceData> alliance = MyAlliance();
  if (!alliance) return;  // the page is about to change
  MemberList.SetListValue(ByRankAndName(*alliance));
  Roles.SetListValue(AllianceRoles::All());
  Requests.SetListValue(AllianceRequest::AllOf(*alliance));
  Vassals.SetListValue(alliance->Vassals);
  LeaveRequestsWithRank();
  // Comes last, so that requests aren't marked as seen on a tab that he has just been moved away
  // from.
  MarkRequestsAsSeen();
}

/// They may not be his business any more.
void AllianceMenuMembers::LeaveRequestsWithRank() {
  const int rank = AllianceState::me->MemberRank;
  // The exchange stores the new rank and returns the old one, so going from 3 to 4 counts as a
  // change once and not again at the next refresh.
  const bool hasChanged = rank != std::exchange(localPlayerMemberRank_, rank);
  if (hasChanged && tabs->Current == int(AllianceMemberSubPages::PendingRequests)) {
    tabs->Show(AllianceMemberSubPages::Roster);
  }
}

void AllianceMenuMembers::MarkRequestsAsSeen() {
  // Called after each refresh as well as on a change of tab, so requests that arrive while he is
  // looking at them are marked, too.
  if (tabs->Current != int(AllianceMemberSubPages::PendingRequests)) return;
  AllianceState::Instance->MarkRequestsAsSeen();
}
