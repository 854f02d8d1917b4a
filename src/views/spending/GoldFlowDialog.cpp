/*
 * Shows what the player still lacks for a list of costs and offers the way to the gold store.
 * Refresh compares the costs kept by OnShow with what he has, on opening, on return and whenever
 * his resources change, and closes the page once nothing is missing.
 */
#include "engine/objects/Members.h"
#include "engine/values/Callback.h"
#include "enums/GuiPageIdentifier.h"
#include "model/player/PlayerState.h"
#include "model/store/SpendGate.h"
#include "model/store/StoreBundleState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Tells the player what he lacks, and leads him to the gold store. Closes when he has it.
class GoldFlowDialog : public GuiPageContent {
 public:
  Bindable<std::vector<ResourceAmount>> Missing;

  void GoToStore();
  void CancelGoldBuy();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override { Refresh(); }

 private:
  void Refresh();

  std::vector<ResourceAmount> costs_;
  Callback<void()> onCancel_;
};

}  // namespace

MEMBERS(GoldFlowDialog, Missing, GoToStore, CancelGoldBuy)

void GoldFlowDialog::OnEnable() {
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &GoldFlowDialog::Refresh);
}

void GoldFlowDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<GoldFlowDialogParameters>();
  onCancel_ = given ? given->CancelCallback : Callback<void()>();
  costs_ = given ? given->Costs : std::vector<ResourceAmount>();
  Refresh();
}

void GoldFlowDialog::Refresh() {
  Missing = SpendGate::MissingOf(costs_);
  // An empty list of costs does not count as paid; otherwise a dialog opened without parameters
  // would close at once.
  const bool hasAll = !costs_.empty() && Missing->empty();
  if (hasAll) DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_cannot_afford);
}

void GoldFlowDialog::GoToStore() {
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_cannot_afford);
  StoreBundleState::ShowGoldStore();
}

void GoldFlowDialog::CancelGoldBuy() {
  // Moved out first, so that it runs at most once and only after the close was asked for.
  // GoToStore leaves it uncalled.
  const Callback<void()> cancelled = std::exchange(onCancel_, {});
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_cannot_afford);
  cancelled();
}
