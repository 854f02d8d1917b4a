/*
 * Shows what the player's forge is making, with the time left and the progress, and lets him
 * cancel or speed it up. Updates of the player or of the forge put the current state in as the
 * item and call Refresh, which sets the bindings and raises the start and end events. While a
 * craft runs, a repeating task calls Refresh too, so that the time moves on between updates.
 */
#include "heroes/crafting/CraftingStateView.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/entities/EntityPageParameters.h"
#include "model/heroes/CraftingRecipes.h"
#include "model/heroes/Equipment.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "protocol/Crafting.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(CraftingStateView, IsCrafting, CurrentJob, CurrentJobMainOutput, EndDate, RemainingTime,
        JobProgress, OnStartCrafting, OnEndCrafting, CancelCrafting, SpeedupCrafting)

namespace {

Ref<Equipment> MainOutputOf(const ResourceAmount& recipe) {
  const auto product = CraftingRecipes::GetOutputItemResource(recipe.Type);
  const auto level = GameDefinitions::CraftingRecipeLevels[recipe.Level];
  if (!product || !level) return {};
  return New<Equipment>(product->type, level->GetDefinedOutputLevelRange().lowest);
}

/// Whatever the forge has begun since the player was asked goes on.
void Cancel(const Ref<CraftingState>& forge, DateTime begun) {
  const auto order = PlayerOrder::Of<Server::CancelCrafting>();
  // The start date tells one craft from the next, so a confirmation given after this craft has
  // ended cannot stop its successor. An order still open keeps a second one from being sent.
  if (!forge->IsRunning() || forge->StartDate != begun || order.IsOpen()) return;
  // Looks at the player's state afresh rather than at the captured one; no player or no state
  // counts as over too.
  const auto isOver = [begun] {
    const Ref<CraftingState> now = PlayerState::me ? PlayerState::me->CraftingState : nullptr;
    return !now || !now->IsRunning() || now->StartDate != begun;
  };
  GameServer4X::Send(Server::CancelCrafting(),
                     order.UntilAnswered(*forge, RefusalMessage::UnlessOver({kNoOwner, isOver})));
}

}  // namespace

void CraftingStateView::OnEnable() {
  const auto show = [this] {
    SetItem(PlayerState::me ? PlayerState::me->CraftingState : nullptr);
    Refresh();
  };
  show();
  NetworkItemView::OnEnable();
  Listen(PlayerState::_onUpdateMe, show);
  Listen(PlayerState::_onCraftingStateUpdated, show);
}

void CraftingStateView::Refresh() {
  NetworkItemView::Refresh();
  // Comes before the events, so that whoever hears OnStartCrafting finds the new job in the
  // bindings. The time is set only after them.
  if (Item()) ShowJob();
  const bool isCrafting = Item() && Item()->IsRunning();
  if (IsCrafting != isCrafting) {
    // Set before the event is raised, so that a Refresh from a listener does not raise it again.
    IsCrafting = isCrafting;
    isCrafting ? OnStartCrafting() : OnEndCrafting();
  }
  ShowTime();
  if (!isCrafting) {
    following_.Stop();
  } else if (!following_) {
    following_ = StartTask(Every(1, [this] { Refresh(); }));
  }
}

void CraftingStateView::ShowJob() {
  EndDate = Item()->EndDate;
  // With no current job the last one stays on show. An unchanged job returns here, which spares
  // building its equipment at each tick.
  if (!Item()->CurrentJob || CurrentJob == *Item()->CurrentJob) return;
  CurrentJob = *Item()->CurrentJob;
  CurrentJobMainOutput = MainOutputOf(CurrentJob);
}

void CraftingStateView::ShowTime() {
  const DateTime now = ServerTime::CurrentTime();
  const TimeSpan left = IsCrafting ? Item()->EndDate - now : TimeSpan();
  RemainingTime = left;
  const double whole = IsCrafting ? Item()->Duration.TotalMilliseconds() : 0;
  // With 25 s left of 100 s this gives 0.75. The clamp holds it at 1 once the end has passed, and
  // a duration of zero gives 0 instead of a division.
  JobProgress = whole > 0 ? std::clamp(float(1 - left.TotalMilliseconds() / whole), 0.0f, 1.0f) : 0;
}

void CraftingStateView::CancelCrafting() {
  if (!IsCrafting || NetworkBusy) return;
  ConfirmationDialog::ShowConfirm(
      {.headingText = Strings::CRAFT_CANCEL_TITLE,
       .infoText = Strings::CRAFT_CANCEL_BODY,
       .okAction = {kNoOwner,
                    [forge = Item(), begun = Item()->StartDate] { Cancel(forge, begun); }},
       .okText = Strings::BUTTON_STOP,
       .cancelText = Strings::BUTTON_GO_ON});
}

void CraftingStateView::SpeedupCrafting() {
  if (!IsCrafting) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_speedup, CraftingSpeedupParameters{}});
}
