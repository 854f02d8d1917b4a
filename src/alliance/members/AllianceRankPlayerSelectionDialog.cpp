/*
 * Offers the members who can receive a given role and hands the chosen one to AllianceRoles::Give.
 * OnShow takes the alliance and the role from the parameters, filters the member list, and
 * preselects the present holder if he is still in it. ConfirmSelection closes the page before Give
 * puts its own question or refusal on the screen.
 */
#include "alliance/members/AllianceMemberLevelDisplay.h"
#include "alliance/members/AllianceMemberView.h"
#include "alliance/members/AllianceRoles.h"
#include "engine/objects/Bindable.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/GuiPageIdentifier.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// The player chooses who shall have a role.
class AllianceRankPlayerSelectionDialog : public GuiPageContent {
 public:
  Handle<AllianceMembersListView> members;
  Bindable<std::string> Role;

  void ConfirmSelection();

 protected:
  /// With AllianceRankPlayerSelectionDialogParameters.
  void OnShow(const GuiPageParameters& parameters) override;
  // Coming back to the page neither rebuilds the list nor resets the choice.
  void OnReturn(const GuiPageParameters&) override {}

 private:
  AllianceMemberLevels selectedLevel_{};
};

}  // namespace

MEMBERS(AllianceRankPlayerSelectionDialog, members, Role, ConfirmSelection)

static constexpr auto kThis = GuiPageIdentifier::s_dialog_alliance_rank_player_selection;

void AllianceRankPlayerSelectionDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* about = parameters.As<AllianceRankPlayerSelectionDialogParameters>();
  // Without an alliance there is nobody to list, so the page closes before any field is touched.
  if (!about || !about->alliance) return DialogSystem::CloseCurrentPage(kThis);
  selectedLevel_ = about->memberLevel;
  Role = AllianceRoles::NameOf(selectedLevel_);
  std::vector<Ref<AllianceMember>> available = about->alliance->GetMemberList();
  // Nor himself: he would lose the role that lets him choose. What he is handing over he can keep.
  const bool isOnItsWay =
      AllianceRoles::RunningTransfer(*about->alliance, selectedLevel_).has_value();
  std::erase_if(available, [&](const Ref<AllianceMember>& one) {
    const bool hasIt = one->MemberLevel == selectedLevel_;
    // The local player stays in the list only if he holds the role and a transfer of it is still
    // running; choosing himself then means keeping it.
    if (PlayerState::IsMe(one->PlayerId)) return !hasIt || !isOnItsWay;
    // The leader is left out for any other role, in line with AllianceRoles, which refuses to let
    // a leader take a lower one.
    return !hasIt && one->MemberLevel == AllianceMemberLevels::Leader;
  });
  members->SetItems(available);
  const Ref<AllianceMember> holder = about->alliance->GetMemberByRole(selectedLevel_);
  // The holder may have been filtered out above, as when he is the local player and no transfer is
  // running. Then nobody is preselected, and confirming does nothing until a member is chosen.
  members->Chosen = std::ranges::count(available, holder) > 0 ? holder : nullptr;
  members->ScrollTo([this](const auto& one) { return one == *members->Chosen; });
}

void AllianceRankPlayerSelectionDialog::ConfirmSelection() {
  // Held by its own reference, so the member remains valid after the page has closed.
  const Ref<AllianceMember> chosen = members->Chosen;
  if (!chosen) return;
  DialogSystem::CloseCurrentPage(kThis);
  AllianceRoles::Give(*chosen, selectedLevel_);
}
