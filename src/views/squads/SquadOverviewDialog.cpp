/*
 * Keeps one squad on display, found by squadId_, and closes when its journey ends. If OnShow gets
 * no squad, RequestDetails asks the server, and the details arrive separately through
 * OnEnemySquadDetails. Own squads are then followed by OnSquadsUpdated, the others by OnMovements
 * and CloseIfArrived. Show is the one place that sets the view's item and isAway_, so the two stay
 * in step.
 */
#include "views/squads/SquadOverviewDialog.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/SquadStates.h"
#include "enums/Strings.h"
#include "model/bases/SquadMovementState.h"
#include "model/squads/SquadState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "net/ServerTime.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"

MEMBERS(SquadOverviewDialog, squadView)

namespace {

constexpr auto kPage = GuiPageIdentifier::s_dialog_squad_overview;

bool IsAway(const Squad& squad) {
  // A task with an empty id counts as none. A reinforcing squad is away even without a task.
  const bool hasTask = squad.CurrentTask && !squad.CurrentTask->taskId.empty();
  return hasTask || squad.State == SquadStates::Reinforcing;
}

}  // namespace

void SquadOverviewDialog::OnEnable() {
  Listen(SquadState::_onUpdateSquadStates, &SquadOverviewDialog::OnSquadsUpdated);
  Listen(GameServer4X::_onEnemySquadDetails, &SquadOverviewDialog::OnEnemySquadDetails);
  Listen(GameServer4X::_onSquadMovements, &SquadOverviewDialog::OnMovements);
  Listen(SquadMovementState::OnSquadMovementsUpdated, &SquadOverviewDialog::CloseIfArrived);
  Listen(DialogSystem::OnPageClosed, &SquadOverviewDialog::OnDialogClosed);
}

void SquadOverviewDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<SquadOverviewDialogParameters>();
  if (!opened) return;
  // Set before anything is requested, because the handlers pick their squad out of the updates by
  // this id.
  squadId_ = opened->SquadId;
  Show(opened->Squad);
  if (!opened->Squad) RequestDetails();
}

/// It may have been closed while another one covered it.
void SquadOverviewDialog::OnDialogClosed() {
  if (squadId_.empty() || DialogSystem::PageIsOpen(kPage)) return;
  // Without an id, later details and late answers no longer match the squad shown before.
  squadId_.clear();
  Show({});
}

void SquadOverviewDialog::Show(const Ref<Squad>& squad) {
  squadView->SetItem(squad);
  isAway_ = squad && IsAway(*squad);
}

void SquadOverviewDialog::RequestDetails() {
  GameServer4X::Send(Server::RequestEnemySquadDetails{.squadId = squadId_},
                     {this, [this, id = squadId_](int messageId, int status) {
                        // The id was captured when asking, so a failure for a squad that is no
                        // longer shown does not close the page for the present one.
                        if (IsHandled(status) || id != squadId_)
                          return;  // the details come as a push
                        if (IsCutOff(messageId, status)) return RequestDetails();
                        DialogSystem::ClosePages({kPage});
                        GeneralInfoDialog::ShowDialog({Strings::GENERIC_SERVER_ERROR_TITLE,
                                                       Strings::GENERIC_SERVER_ERROR_MESSAGE});
                      }});
}

void SquadOverviewDialog::OnEnemySquadDetails(const Server::EnemySquadDetails& details) {
  const bool isMeant = details.squad && details.movement && details.movement->id == squadId_;
  // Details only fill an empty view. That is why OnMovements clears it before asking again.
  if (isMeant && !squadView->Item()) Show(New<Squad>(details));
}

void SquadOverviewDialog::OnMovements(const Server::SquadMovements& update) {
  const Ref<Squad>& squad = squadView->Item();
  const auto movement = std::ranges::find(update.movements, squadId_, &Server::SquadMovement::id);
  const bool isOwn = squad && !squad->IsEnemySquad;
  if (isOwn || movement == update.movements.end()) return;
  if (movement->playerId.empty()) return DialogSystem::ClosePages({kPage});  // it is over
  const bool isOnSameWay =
      !squad || !movement->task ||
      (squad->CurrentTask && movement->task->endTime == squad->CurrentTask->endTime);
  if (isOnSameWay) return;
  Show({});
  RequestDetails();  // it goes another way now
}

void SquadOverviewDialog::CloseIfArrived() {
  const Ref<Squad>& squad = squadView->Item();
  if (!squad || !squad->IsEnemySquad || !squad->CurrentTask) return;
  const bool isOnItsWay = SquadMovementState::Instance->SquadMovements.ContainsKey(squadId_);
  const DateTime arrival = TimeUtils::FromUnixTime(squad->CurrentTask->endTime);
  // Both are needed: a movement that is gone from the list before its arrival time does not close
  // the page yet.
  if (!isOnItsWay && arrival <= ServerTime::CurrentTime()) DialogSystem::ClosePages({kPage});
}

void SquadOverviewDialog::OnSquadsUpdated(const Server::UpdateSquadStates& update) {
  const auto record = std::ranges::find(update.squads, squadId_, &Server::Squad::squadId);
  if (record == update.squads.end()) return;
  const Ref<Squad> squad = SquadState::Instance->Squads[squadId_];
  // Kept before Show overwrites isAway_. A squad that is gone from the state is shown as none and
  // so counts as no longer away.
  const bool wasAway = isAway_;
  Show(squad);
  if (wasAway && !isAway_) {
    DialogSystem::CloseAllPages();
  } else {
    // What it asks about may have changed.
    DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_confirmation);
  }
}
