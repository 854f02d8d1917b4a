#include "views/spending/GoldFlowDialog.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/store/SpendGate.h"
#include "model/store/StoreBundleState.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(GoldFlowDialog, GoToStore, CancelGoldBuy)

void GoldFlowDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<GoldFlowDialogParameters>();
  onCancel_ = given ? given->CancelCallback : Callback<void()>();
}

void GoldFlowDialog::GoToStore() {
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_cannot_afford);
  StoreBundleState::ShowGoldStore();
}

void GoldFlowDialog::CancelGoldBuy() {
  const Callback<void()> cancelled = std::exchange(onCancel_, {});
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_cannot_afford);
  cancelled();
}
