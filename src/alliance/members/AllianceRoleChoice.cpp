#include "alliance/members/AllianceMemberView.h"
#include "alliance/members/AllianceRoles.h"
#include "core/CoroutineUtils.h"
#include "engine/objects/Component.h"
#include "engine/values/Handle.h"
#include "ui/lists/DropDownBox.h"

namespace {

/// Shows a member's role, and lets the player give him another of those that he may give.
class AllianceRoleChoice : public Component {
 public:
  Handle<AllianceMemberView> member;
  Handle<DropDownBox> roles;

 protected:
  void OnEnable() override;

 private:
  void ShowRoles();
  void Ask(AllianceMemberLevels role);
  void ShowCurrent();
};

}  // namespace

MEMBERS(AllianceRoleChoice, member, roles)

void AllianceRoleChoice::OnEnable() {
  Listen(std::tie(member->AvailableMemberLevels, member->CurrentRole),
         &AllianceRoleChoice::ShowRoles);
}

void AllianceRoleChoice::ShowRoles() {
  const std::vector<AllianceMemberLevels>& available = member->AvailableMemberLevels;
  roles->ClearEntries();
  for (const AllianceMemberLevels role : AllianceRoles::All()) {
    const bool isOffered = std::ranges::count(available, role) > 0;
    if (!isOffered && role != member->CurrentRole) continue;
    roles->AddEntry(AllianceRoles::NameOf(role), {this, [this, role] { Ask(role); }});
  }
  ShowCurrent();
}

/// The box shows the role that he has until he gets the other one.
void AllianceRoleChoice::Ask(AllianceMemberLevels role) {
  CoroutineUtils::OnNextFrame({this, &AllianceRoleChoice::ShowCurrent});
  member->SetMemberLevel(role);
}

void AllianceRoleChoice::ShowCurrent() {
  roles->SelectEntry(AllianceRoles::NameOf(member->CurrentRole));
}
