/*
 * Mirrors the player's CraftingState into fields for widgets: whether a job runs, its recipe, its
 * output and its end. Refresh runs with the base view's timer and also whenever the crafting state
 * reports an update.
 */
#include "city/buildings/panels/AdditionalBuildingInfoView.h"
#include "definitions/ResourceAmount.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/entities/EntityPageParameters.h"
#include "model/heroes/CraftingRecipes.h"
#include "model/heroes/CraftingState.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"

namespace {

/// Over the forge: what is being made there.
class CraftingBuildingView : public AdditionalBuildingInfoView {
 public:
  Bindable<bool> IsCrafting;
  Bindable<ResourceAmount> CurrentJob;     // the recipe, also of what is done; else of no type
  Bindable<ResourceAmount> CurrentOutput;  // while it is being made
  Bindable<DateTime> EndDate;

  void Refresh() override;
  /// For a button.
  void SpeedupCurrentJob();

 protected:
  void OnEnable() override;
};

}  // namespace

MEMBERS(CraftingBuildingView, IsCrafting, CurrentJob, CurrentOutput, EndDate, SpeedupCurrentJob)

void CraftingBuildingView::OnEnable() {
  AdditionalBuildingInfoView::OnEnable();
  // Shows a change at once instead of at the next tick of the timer.
  Listen(PlayerState::_onCraftingStateUpdated, &CraftingBuildingView::Refresh);
}

void CraftingBuildingView::Refresh() {
  AdditionalBuildingInfoView::Refresh();
  // Without a player there is no forge either, and the view shows no job.
  const Ref<CraftingState> forge = PlayerState::me ? PlayerState::me->CraftingState : nullptr;
  IsCrafting = forge && forge->IsRunning();
  // Does not depend on IsCrafting, so a job that no longer runs stays visible as long as the forge
  // holds it.
  CurrentJob = forge && forge->CurrentJob ? *forge->CurrentJob : ResourceAmount();
  // Uses IsCrafting and CurrentJob, so both must be set before. A recipe without a known output
  // leaves CurrentOutput empty.
  const Ref<ResourceDefinition> made =
      IsCrafting ? CraftingRecipes::GetOutputItemResource(CurrentJob->Type) : nullptr;
  CurrentOutput = made ? ResourceAmount(made->type, 1) : ResourceAmount();
  // Without a forge the last date stays; IsCrafting is false then.
  if (forge) EndDate = forge->EndDate;
}

void CraftingBuildingView::SpeedupCurrentJob() {
  if (!IsCrafting) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_speedup, CraftingSpeedupParameters{}});
}
