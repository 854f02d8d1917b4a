/*
 * Lets the local player pick another rank for one alliance member and shows which permissions go
 * with it. OnShow fills the dialog from its parameters and the game definitions. The rank rows and
 * permission rows find the dialog among their parents and listen to its CurrentRankSelection,
 * which is the state they share. Choosing a row writes only that value, and the dialog and its
 * rows then refresh themselves from it. ConfirmSelection asks first, sends the change, and closes
 * the dialog once the member data shows the new rank.
 */
#include "alliance/members/AllianceRankAssignDialog.h"

#include "alliance/members/AllianceMemberView.h"
#include "definitions/GameDefinitions.h"
#include "enums/AlliancePermissions.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceData.h"
#include "model/alliance/AllianceState.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "protocol/Alliance.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/RefusalMessage.h"
#include "views/alliance/AlliancePermissionLookup.h"
#include "views/alliance/MyAlliance.h"

MEMBERS(AllianceRankAssignDialog, PlayerName, PlayerRank, RankAvailable, Ranks, Permissions,
        ConfirmSelection)
MEMBERS(AllianceRankView, IsChosen, IsAvailable, IsCurrent, Choose)
MEMBERS(AlliancePermissionView, RankRequired, Available)
LIST(AllianceRankListView, AllianceRankView)
LIST(AlliancePermissionListView, AlliancePermissionView)

bool AllianceRankAssignDialog::MayGive(int rank) {
  // Null while the player has no membership, and then no rank may be given. Ranks count downwards
  // from 1, so a player of rank 2 who has the permission may give 3 and below, but neither 2 nor
  // 1.
  const Ref<AllianceMember>& me = AllianceState::me;
  return me && rank > me->MemberRank &&
         me->MemberPermissions[AlliancePermissionLookup::LowestAssignableRankKey];
}

void AllianceRankAssignDialog::OnEnable() {
  Listen(CurrentRankSelection, &AllianceRankAssignDialog::Refresh);
  ListenWhileOpen(AllianceState::OnPlayerAllianceUpdated, &AllianceRankAssignDialog::Refresh);
}

void AllianceRankAssignDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* about = parameters.As<AllianceRankAssignDialogParameters>();
  // With parameters of another type the member and the selection stay as they were; the lists
  // below are still built.
  if (about) {
    CurrentRankSelection = about->PlayerRank;
    playerId_ = about->PlayerId;
    PlayerName = about->PlayerName;
    PlayerRank = CurrentRankSelection = about->PlayerRank;
  }
  std::vector<int> ranks;
  const int lowest = GameDefinitions::GlobalSettingAsInt(GlobalSettings::LowestRank);
  // The lowest rank is included: a setting of 5 gives 1 to 5, and a setting below 1 gives an empty
  // list.
  for (int rank = 1; rank <= lowest; ++rank) ranks.push_back(rank);
  Ranks = std::move(ranks);
  std::vector<Ref<AlliancePermissionDefinition>> permissions;
  for (const auto& [type, permission] : GameDefinitions::AlliancePermissions) {
    permissions.push_back(permission);
  }
  // Sorted by the required rank, ascending. The sort is stable, so permissions that need the same
  // rank keep the order in which the definitions list them.
  std::ranges::stable_sort(permissions, {},
                           [](const auto& one) { return one->allianceRankRequired; });
  Permissions = std::move(permissions);
  // RankAvailable also depends on PlayerRank, which the dialog doesn't listen to, so it is worked
  // out here once both values are set.
  Refresh();
}

void AllianceRankAssignDialog::Refresh() {
  // The rank that the member already has doesn't count as available, even if the player could give
  // it to somebody else.
  RankAvailable = CurrentRankSelection != PlayerRank && MayGive(CurrentRankSelection);
}

void AllianceRankAssignDialog::ConfirmSelection() {
  // Copied now, so that what is sent later is the player and rank that the question named,
  // whatever is selected by then.
  const Server::ChangeAllianceMemberRank change{.changePlayerId = playerId_,
                                                .rank = CurrentRankSelection};
  const auto send = [change] {
    // The handler owns the spinner through a shared pointer, which keeps it alive until the
    // handler itself is released.
    GameServer4X::Send(
        change, {kNoOwner, [change, wait = std::make_shared<AnswerSpinner>()](int, int status) {
                   const Ref<AllianceData> alliance = MyAlliance();
                   const auto member =
                       alliance ? alliance->GetMember(change.changePlayerId.value_or("")) : nullptr;
                   // Success is judged by the member data at the time of the answer, not by the
                   // status alone. If the alliance or the member is gone by then, the change
                   // doesn't count as done.
                   const bool isDone = member && member->MemberRank == change.rank;
                   // Also after a refusal: the list of members shows the truth.
                   if (IsLost(WithResult(status, isDone))) return RefusalMessage::ShowLost();
                   DialogSystem::ClosePages({GuiPageIdentifier::s_dialog_alliance_assign_rank});
                 }});
  };
  ConfirmationDialog::ShowConfirm(
      {.headingText = Strings::MENU_CONFIRM,
       .infoText = {Strings::ALLIANCE_ASSIGN_RANK_CONFIRM,
                    {*PlayerName, ToText(*PlayerRank), ToText(*CurrentRankSelection)}},
       .okAction = {kNoOwner, send},
       .okText = Strings::BUTTON_CHANGE,
       .cancelText = Strings::BUTTON_LATER});
}

void AllianceRankView::OnEnable() {
  // Found before the base class is enabled, so that a Refresh which starts from there can already
  // use it.
  dialog_ = Object().GetInParents<AllianceRankAssignDialog>();
  ItemView::OnEnable();
  if (!dialog_) return;
  // Both values matter: the selection moves the mark of the chosen row, and PlayerRank decides
  // which row is the member's present one.
  Listen(std::tie(dialog_->CurrentRankSelection, dialog_->PlayerRank), &AllianceRankView::Refresh);
  Listen(AllianceState::OnPlayerAllianceUpdated, &AllianceRankView::Refresh);
}

void AllianceRankView::Refresh() {
  ItemView::Refresh();
  // Depends on the local player's own rank and permissions, which is why the row also listens to
  // alliance updates.
  IsAvailable = AllianceRankAssignDialog::MayGive(Item());
  IsChosen = dialog_ && dialog_->CurrentRankSelection == Item();
  IsCurrent = !dialog_ || dialog_->PlayerRank != Item();
}

void AllianceRankView::Choose() {
  // Nothing is sent here. The dialog listens to this value and works out RankAvailable from it.
  if (dialog_) dialog_->CurrentRankSelection = Item();
}

void AlliancePermissionView::OnEnable() {
  dialog_ = Object().GetInParents<AllianceRankAssignDialog>();
  ItemView::OnEnable();
  if (dialog_) Listen(dialog_->CurrentRankSelection, &AlliancePermissionView::Refresh);
}

void AlliancePermissionView::Refresh() {
  ItemView::Refresh();
  // Without an item the labels and values of the previous one stay.
  if (!Item()) return;
  PopulateLabels(Item()->Labels);
  RankRequired = Item()->allianceRankRequired;
  // A smaller number is a higher rank. A permission that requires rank 3 is available while 1, 2
  // or 3 is selected, and not with 4. Outside the dialog it is never available.
  Available = dialog_ && RankRequired >= dialog_->CurrentRankSelection;
}
