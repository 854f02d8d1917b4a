/*
 * Mirrors the local player's membership record into bindable cells, on enabling and whenever his
 * alliance is updated, joined or left.
 */
#include "views/alliance/LocalPlayerAllianceView.h"

#include "engine/objects/Members.h"
#include "enums/AlliancePermissions.h"
#include "model/alliance/AllianceState.h"

MEMBERS(LocalPlayerAllianceView, InAlliance, AllianceData, MemberRank, Permissions, Refresh)

void LocalPlayerAllianceView::OnEnable() {
  Listen(AllianceState::OnPlayerAllianceUpdated, &LocalPlayerAllianceView::Refresh);
  Listen(AllianceState::OnPlayerJoinedAlliance, &LocalPlayerAllianceView::Refresh);
  Listen(AllianceState::OnPlayerLeftAlliance, &LocalPlayerAllianceView::Refresh);
  Refresh();
}

void LocalPlayerAllianceView::Refresh() {
  const Ref<AllianceMember> me = AllianceState::me;
  InAlliance = bool(me);
  // The rank and permissions of a former alliance stay in their cells, so binders must look at
  // InAlliance first.
  if (!me) return;
  AllianceData = me->Alliance();
  MemberRank = me->MemberRank;
  // Permissions that the record does not list are left as they were.
  for (const auto& [permission, isGiven] : me->MemberPermissions) Permissions[permission] = isGiven;
}
